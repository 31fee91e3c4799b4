namespace Trelm.UI;

/// <summary>A grid that gives all its cells a fixed size, with a gap between them.</summary>
public sealed class KivuGridLayout : GridLayout
{
    public Vector2 m_CellSize, m_Spacing;

    protected override void SizeCells(List<Transform> list)
    {
        cellWidth = m_CellSize.X + m_Spacing.X;
        cellHeight = m_CellSize.Y + m_Spacing.Y;
        SetSizes(list, m_CellSize);
    }
}
