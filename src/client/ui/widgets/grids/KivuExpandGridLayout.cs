namespace Trelm.UI;

/// <summary>
/// A grid that divides the area of a widget equally among its cells. The cells are resized whenever the widget changes its size.
/// </summary>
public sealed class KivuExpandGridLayout : GridLayout
{
    /// <summary>The grid divides the width of this widget equally among its columns, and the height among its rows.</summary>
    public Widget? m_colContentWidget;

    protected override void OnCreated()
    {
        if (m_colContentWidget.IsAlive()) m_colContentWidget.onChange += Reposition;
    }

    protected override void OnDestroyed()
    {
        if (m_colContentWidget.IsAlive()) m_colContentWidget.onChange -= Reposition;
    }

    /// <summary>Divides the width of the widget by the number of columns, and its height by the number of rows.</summary>
    protected override void SizeCells(List<Transform> list)
    {
        if (list.Count == 0 || !m_colContentWidget.IsAlive()) return;
        m_colContentWidget.UpdateAnchors();
        var columnCount = cellsPerLine > 0 ? cellsPerLine : list.Count;
        var rowCount = (list.Count + columnCount - 1) / columnCount;
        cellWidth = (float)m_colContentWidget.width / columnCount;
        cellHeight = (float)m_colContentWidget.height / rowCount;
        SetSizes(list, new(cellWidth, cellHeight));
    }
}
