namespace Trelm.Map;

/// <summary>Up to four decorations of a node: each by its number in the map's catalogue, and by how many steps of 60 degrees it is turned.</summary>
public struct ForegroundData
{
    public const int ID_SIZE = 13, ID_MASK = (1 << ID_SIZE) - 1;
    public const int ANGLE_SIZE = 3, ANGLE_MASK = (1 << ANGLE_SIZE) - 1;

    /// <summary>How many are kept; records may name more.</summary>
    public const int Capacity = 4;

    public ushort d0, d1, d2, d3;

    /// <summary>The first one also stands for all that are not kept, which can't be written.</summary>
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

    public static ushort Pack(int id, int angle) => (ushort)(id & ID_MASK | (angle & ANGLE_MASK) << ID_SIZE);

    public void Reset() => this = default;
}
