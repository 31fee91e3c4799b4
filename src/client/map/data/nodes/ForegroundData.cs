namespace Trelm.Map;

/// <summary>
/// Up to four decorations of a node, such as trees. Each value combines the id of a decoration in <see cref="MapInfo.foregroundInfo"/> with
/// its rotation in steps of 60 degrees.
/// </summary>
public struct ForegroundData
{
    /// <summary>Number of bits for the id of a decoration. These are the lowest bits of its value.</summary>
    public const int ID_SIZE = 13;

    /// <summary>Bit mask for the id of a decoration.</summary>
    public const int ID_MASK = (1 << ID_SIZE) - 1;

    /// <summary>Number of bits for the rotation of a decoration, which follow those for the id.</summary>
    public const int ANGLE_SIZE = 3;

    /// <summary>Bit mask for the rotation, after it was shifted to the lowest bits.</summary>
    public const int ANGLE_MASK = (1 << ANGLE_SIZE) - 1;

    /// <summary>Number of decorations that are kept. A file can contain more for a node.</summary>
    public const int Capacity = 4;

    public ushort d0, d1, d2, d3;

    /// <summary>
    /// Gets or sets a decoration. For indices from <see cref="Capacity"/> on, reading returns the first decoration and writing has no
    /// effect.
    /// </summary>
    public ushort this[int i]
    {
        readonly get => i switch { 1 => d1, 2 => d2, 3 => d3, _ => d0 };
        set
        {
            switch (i)
            {
                case 0: d0 = value; break;
                case 1: d1 = value; break;
                case 2: d2 = value; break;
                case 3: d3 = value; break;
            }
        }
    }

    /// <summary>Combines the id of a decoration with its rotation in steps of 60 degrees.</summary>
    public static ushort Pack(int id, int angle) => (ushort)(id & ID_MASK | (angle & ANGLE_MASK) << ID_SIZE);

    public void Reset() => this = default;
}
