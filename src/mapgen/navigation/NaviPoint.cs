namespace Trelm.MapGen;

/// <summary>A cell that ways lead through, with two marks, in one number.</summary>
public struct NaviPoint
{
    const int IndexMask = unchecked((int)0xBFFFFFFF);

    public int data;

    public bool permanent
    {
        readonly get => (data & 1) != 0;
        set => data = value ? data | 1 : data & ~1;
    }

    public bool removable
    {
        readonly get => (data & 2) != 0;
        set => data = value ? data | 2 : data & ~2;
    }

    /// <summary>The cell's number in the grid's rectangle.</summary>
    public int index
    {
        readonly get => data >> 2 & IndexMask;
        set => data = data & 3 | (value & IndexMask) << 2;
    }
}
