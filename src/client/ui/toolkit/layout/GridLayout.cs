namespace Trelm.UI;

/// <summary>Cells of one size in rows or columns.</summary>
public class GridLayout : ChildLayout
{
    public enum LineDirection { Horizontal, Vertical }

    public LineDirection lineDirection;
    public PivotPoint pivot = PivotPoint.TopLeft;

    /// <summary>Cells in a row, or in a column when arranged vertically; 0 puts all into one.</summary>
    public int cellsPerLine;

    public float cellWidth = 200f, cellHeight = 200f;

    /// <summary>Stages the entrance of the children after each placing.</summary>
    public UIGridBaseEffect? mGridBaseEffect;

    public override void Reposition()
    {
        // an entrance that still runs has hidden some of the cells
        if (mGridBaseEffect.IsAlive()) mGridBaseEffect.DoReset(false);
        var list = GetCells();
        SizeCells(list);
        Place(list);
        Settle();
        onPlaced?.Invoke();
        AnchoredRect.UpdateAnchors(Object);
        if (mGridBaseEffect.IsAlive()) mGridBaseEffect.DoGridEffect(list);
    }

    /// <summary>A chance to set the size of the cells and of the children before they are placed.</summary>
    protected virtual void SizeCells(List<Transform> list) { }

    /// <summary>Gives every child that is a widget a size.</summary>
    protected static void SetSizes(List<Transform> list, Vector2 size)
    {
        foreach (var child in list) child.Get<Widget>()?.SetSize((int)size.X, (int)size.Y);
    }

    void Place(List<Transform> list)
    {
        if (list.Count == 0) return;
        var perLine = cellsPerLine > 0 ? cellsPerLine : list.Count;
        int lines = (list.Count + perLine - 1) / perLine, longest = Math.Min(perLine, list.Count);
        var (columns, rows) = lineDirection == LineDirection.Horizontal ? (longest, lines) : (lines, longest);
        // the pivot tells which cell of the block lies on the grid's own place
        Vector2 origin = new((columns - 1) * cellWidth * ((int)pivot % 3 * 0.5f), (rows - 1) * cellHeight * ((int)pivot / 3 * 0.5f));
        for (var i = 0; i < list.Count; i++)
        {
            int along = i % perLine, across = i / perLine;
            var (column, row) = lineDirection == LineDirection.Horizontal ? (along, across) : (across, along);
            list[i].LocalPosition = new(column * cellWidth - origin.X, origin.Y - row * cellHeight, list[i].LocalPosition.Z);
        }
    }
}
