namespace Trelm.MapGen;

/// <summary>A point that paths lead through. Its cell and two flags are packed into one number.</summary>
public struct NaviPoint
{
    /// <summary>
    /// Removes bit 30 from an index. This bit has no meaning, and the index of a cell is too small to have it. Only the index -1 of a point
    /// outside of the rectangle changes: it becomes 0xBFFFFFFF.
    /// </summary>
    const int IndexMask = unchecked((int)0xBFFFFFFF);

    /// <summary>The packed number: the flags are in its two lowest bits, and the index of the cell is above them.</summary>
    public int data;

    /// <summary>A flag for callers. The grid only stores it.</summary>
    public bool permanent
    {
        readonly get => (data & 1) != 0;
        set => data = value ? data | 1 : data & ~1;
    }

    /// <inheritdoc cref="permanent"/>
    public bool removable
    {
        readonly get => (data & 2) != 0;
        set => data = value ? data | 2 : data & ~2;
    }

    /// <summary>Index of the cell within the rectangle of the <see cref="NaviGrid"/>.</summary>
    public int index
    {
        readonly get => data >> 2 & IndexMask;
        set => data = data & 3 | (value & IndexMask) << 2;
    }
}
