namespace Trelm.UI;

/// <summary>A grid that gives all its cells a fixed size, with a gap between them.</summary>
public sealed class KivuGridLayout : GridLayout
{
    /// <summary>Size of each cell.</summary>
    public Vector2 m_CellSize;

    /// <summary>Gap between two cells, horizontally and vertically.</summary>
    public Vector2 m_Spacing;

    protected override void SizeCells(List<Transform> list)
    {
        cellWidth = m_CellSize.X + m_Spacing.X;
        cellHeight = m_CellSize.Y + m_Spacing.Y;
        SetSizes(list, m_CellSize);
    }
}
