using Trelm.UI;

namespace Trelm.Map;

/// <summary>Sorts the cells of a grid by depth, so that each cell is drawn over the next one.</summary>
public sealed class GridAutoSortDepth : Component
{
    GridLayout? grid;

    protected override void OnStarted()
    {
        grid = Get<GridLayout>();
        if (grid == null) return;
        grid.onPlaced += Sort;
        // The grid may have placed its cells before this component subscribed to the event, so sort them now.
        Sort();
    }

    protected override void OnDestroyed()
    {
        if (grid is not null) grid.onPlaced -= Sort;
    }

    /// <summary>Gives each cell a lower depth than the one before. Widgets with a higher depth are drawn on top.</summary>
    void Sort()
    {
        var cells = grid!.GetCells();
        for (var i = 0; i < cells.Count; i++)
            if (cells[i].Get<Widget>() is { } widget) widget.depth = cells.Count - i;
    }
}
