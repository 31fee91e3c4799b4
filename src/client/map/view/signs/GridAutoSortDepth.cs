using Trelm.UI;

namespace Trelm.Map;

/// <summary>Lets each cell of a grid lie over the next one.</summary>
public sealed class GridAutoSortDepth : Component
{
    GridLayout? grid;

    protected override void OnStarted()
    {
        grid = Get<GridLayout>();
        if (grid == null) return;
        grid.onPlaced += Sort;
        // the grid may have placed its cells already
        Sort();
    }

    protected override void OnDestroyed()
    {
        if (grid is not null) grid.onPlaced -= Sort;
    }

    void Sort()
    {
        var cells = grid!.GetCells();
        for (var i = 0; i < cells.Count; i++)
            if (cells[i].Get<Widget>() is { } widget) widget.depth = cells.Count - i;
    }
}
