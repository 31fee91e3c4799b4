namespace Trelm.UI;

/// <summary>Arranges the children in rows or columns of equally large cells.</summary>
public class GridLayout : ChildLayout
{
    public enum LineDirection { Horizontal, Vertical }

    public LineDirection lineDirection;

    /// <summary>The point of the grid that lies at the position of this object.</summary>
    public PivotPoint pivot = PivotPoint.TopLeft;

    /// <summary>Number of cells in a row, or in a column if the lines are vertical. 0 puts all cells into one line.</summary>
    public int cellsPerLine;

    public float cellWidth = 200f, cellHeight = 200f;

    /// <summary>Optional animation with which the cells appear after each layout.</summary>
    public UIGridBaseEffect? mGridBaseEffect;

    /// <summary>Places all children immediately, and then starts the animation with which they appear.</summary>
    public override void Reposition()
    {
        // An animation that is still running may have hidden some cells. Stop it first, so that these cells are part of the layout.
        if (mGridBaseEffect.IsAlive()) mGridBaseEffect.DoReset(reposition: false);
        var list = GetCells();
        SizeCells(list);
        Place(list);
        FinishLayout();
        onPlaced?.Invoke();
        AnchoredRect.UpdateAnchors(Object);
        if (mGridBaseEffect.IsAlive()) mGridBaseEffect.DoGridEffect(list);
    }

    /// <summary>Called before the cells are placed, so that subclasses can set the size of the cells and of the children.</summary>
    protected virtual void SizeCells(List<Transform> list) { }

    /// <summary>Resizes all children that are widgets.</summary>
    protected static void SetSizes(List<Transform> list, Vector2 size)
    {
        foreach (var child in list) child.Get<Widget>()?.SetSize((int)size.X, (int)size.Y);
    }

    /// <summary>Moves the children to their cells, line by line.</summary>
    void Place(List<Transform> list)
    {
        if (list.Count == 0) return;
        // Without a number of cells per line, all cells are in one line.
        var cellsInLine = cellsPerLine > 0 ? cellsPerLine : list.Count;
        var lineCount = (list.Count + cellsInLine - 1) / cellsInLine;
        var longestLine = Math.Min(cellsInLine, list.Count);
        var isHorizontal = lineDirection == LineDirection.Horizontal;
        var columnCount = isHorizontal ? longestLine : lineCount;
        var rowCount = isHorizontal ? lineCount : longestLine;
        // PivotPoint lists three rows of three points, so the column and the row of a point are 0, 1 or 2.
        var pivotColumn = (int)pivot % 3;
        var pivotRow = (int)pivot / 3;
        // With 0, the first cell lies at the position of this object. With 1, it is the middle of the grid, and with 2 the last cell.
        var pivotX = (columnCount - 1) * cellWidth * (pivotColumn * 0.5f);
        var pivotY = (rowCount - 1) * cellHeight * (pivotRow * 0.5f);
        for (var i = 0; i < list.Count; i++)
        {
            var indexInLine = i % cellsInLine;
            var line = i / cellsInLine;
            var column = isHorizontal ? indexInLine : line;
            var row = isHorizontal ? line : indexInLine;
            list[i].LocalPosition = new(column * cellWidth - pivotX, pivotY - row * cellHeight, list[i].LocalPosition.Z);
        }
    }
}
