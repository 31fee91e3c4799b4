using Trelm.Foundation;

namespace Trelm.MapGen;

/// <summary>Spreads circles over a rectangle until none overlaps another: villages, groves, whatever should lie evenly and yet by chance.</summary>
/// <remarks>Only circles in neighbouring cells are compared: a cell must be as wide as the largest circle.</remarks>
public partial class CirclePackingCells(CirclePackingCells.RandomMethod method)
{
    /// <summary>Overlaps up to this are none.</summary>
    public const float EPSILON = 0.01f;

    /// <summary>A dense packing takes hundreds of passes; one that never settles has to end as well.</summary>
    const int MostPasses = 10_000;

    public readonly List<CircleProxy> circles = new(2048);

    /// <summary>One for each circle, to show them with.</summary>
    public readonly List<Color> colors = [];

    public readonly RandomMethod randomMethod = method;
    public ExcludeMethod excludeMethod;

    /// <summary>For callers.</summary>
    public Vector2 booster = new(2f);

    public Vector2 worldBase { get; private set; }
    public Vector2 worldSize { get; private set; }
    public Vector2 cellSize { get; private set; }

    /// <summary>By which share a radius is greater than the basic one, at least and at most.</summary>
    public Vector2 spacing { get; private set; }

    public float basicCircleRadius { get; private set; }
    public Int2 cellsSize { get; private set; }
    public int cellCount { get; private set; }

    /// <summary>The circles in each cell; -1 is a free place.</summary>
    public List<int>[] cells { get; private set; } = [];

    /// <summary>How circles are scattered.</summary>
    public enum RandomMethod { Normal, Grid, Scaled }

    /// <summary>What an exclusion covers: circles that it touches, or only those whose centre lies in it.</summary>
    public enum ExcludeMethod { Overlapped, ContainCenter }

    /// <param name="tile">The width of a cell.</param>
    public void InitCell(Vector2 origin, Vector2 size, float radius, float tile)
    {
        (worldBase, worldSize, basicCircleRadius, cellSize) = (origin, size, radius, new(tile));
        cellsSize = new((int)MathF.Ceiling(size.X / tile), (int)MathF.Ceiling(size.Y / tile));
        cellCount = cellsSize.X * cellsSize.Y;
        var side = MathF.Ceiling(tile / radius);
        cells = new List<int>[cellCount];
        for (var i = 0; i < cells.Length; i++) cells[i] = new(MathUtils.CeilPowerOf2((int)(side * side)));
        circles.Clear();
    }

    public void AddCircle(CircleProxy circle)
    {
        circle.id = circles.Count;
        circles.Add(circle);
        circle.cellIndex = AddToCell(circle.center.X, circle.center.Y, circle.id);
    }

    /// <summary>Lists a circle anew after it has moved.</summary>
    public void UpdateCircle(int idx)
    {
        var circle = circles[idx];
        var isInMap = IsInMap(circle.center);
        if (isInMap && IsInCell(circle.cellIndex, circle.center)) return;
        RemoveFromCell(circle.cellIndex, idx);
        circle.cellIndex = isInMap ? AddToCell(circle.center.X, circle.center.Y, idx) : -1;
    }

    /// <summary>Null outside the list.</summary>
    public CircleProxy? GetCircle(int idx) => (uint)idx < (uint)circles.Count ? circles[idx] : null;

    /// <summary>The first circle whose centre lies near a point.</summary>
    public CircleProxy? GetCircle(float x, float y)
    {
        var point = new Vector2(x, y);
        var home = GetCellCoord(point);
        if (home is { X: < 0, Y: < 0 }) return null;
        foreach (var id in TravelCircle(x, y, 1))
            if (id >= 0 && Vector2.Distance(circles[id].center, point) <= basicCircleRadius) return circles[id];
        return null;
    }

    /// <summary>Takes a circle out of play; it stays in the list.</summary>
    public void RemoveCircle(int cidx)
    {
        RemoveFromCell(circles[cidx].cellIndex, cidx);
        circles[cidx].cellIndex = -1;
    }

    /// <summary>Deletes circles and numbers the others anew.</summary>
    public void RemoveCircles(Predicate<CircleProxy> filter)
    {
        var renumbered = new int[circles.Count];
        var kept = 0;
        for (var i = 0; i < circles.Count; i++) renumbered[i] = filter(circles[i]) ? -1 : kept++;
        circles.RemoveAll(circle => renumbered[circle.id] < 0);
        for (var i = 0; i < circles.Count; i++) circles[i].id = i;
        foreach (var cell in cells)
        {
            var left = 0;
            for (var i = 0; i < cell.Count; i++)
                if (cell[i] >= 0 && renumbered[cell[i]] >= 0) cell[left++] = renumbered[cell[i]];
            cell.RemoveRange(left, cell.Count - left);
        }
    }

    /// <summary>The circles in and around a rectangle, by whole cells.</summary>
    public IEnumerable<CircleProxy> TravelCircle(Vector2 min, Vector2 max)
    {
        Int2 from = GetCellCoord(min), to = GetCellCoord(max);
        for (var y = from.Y - 1; y <= to.Y + 1; y++)
            for (var x = from.X - 1; x <= to.X + 1; x++)
                foreach (var id in GetCell(GetCellIndex(new Int2(x, y))) ?? [])
                    if (id >= 0) yield return circles[id];
    }

    /// <summary>What the cells around a point list, free places included.</summary>
    public IEnumerable<int> TravelCircle(float x, float y, int extendCell)
    {
        var home = GetCellCoord(new Vector2(x, y));
        for (var row = home.Y - extendCell; row <= home.Y + extendCell; row++)
            for (var column = home.X - extendCell; column <= home.X + extendCell; column++)
                foreach (var id in GetCell(GetCellIndex(new Int2(column, row))) ?? []) yield return id;
    }

    public Int2 GetCellCoord(Vector2 pos) => new((int)MathF.Floor((pos.X - worldBase.X) / cellSize.X), (int)MathF.Floor((pos.Y - worldBase.Y) / cellSize.Y));

    /// <summary>(-1, -1) for no cell.</summary>
    public Int2 GetCellCoord(int cellIdx) => (uint)cellIdx < (uint)cellCount ? new(cellIdx % cellsSize.X, cellIdx / cellsSize.X) : new(-1, -1);

    /// <summary>-1 outside the grid.</summary>
    public int GetCellIndex(Int2 coord) => (uint)coord.X < (uint)cellsSize.X && (uint)coord.Y < (uint)cellsSize.Y ? coord.X + coord.Y * cellsSize.X : -1;

    public int GetCellIndex(Vector2 pos) => GetCellIndex(GetCellCoord(pos));

    /// <summary>Null outside the grid.</summary>
    public List<int>? GetCell(int cellIdx) => (uint)cellIdx < (uint)cellCount ? cells[cellIdx] : null;

    public Vector2 GetCellPos(Int2 coord) => worldBase + new Vector2(coord.X, coord.Y) * cellSize;
    public Vector2 GetCellPos(int cellIdx) => GetCellPos(GetCellCoord(cellIdx));

    public bool IsInCell(int cellIdx, Vector2 pos) => GetCell(cellIdx) is not null && MathUtils.PointInAABB(GetCellPos(cellIdx), GetCellPos(cellIdx) + cellSize, pos);
    public bool IsInMap(Vector2 pos) => MathUtils.PointInAABB(worldBase, worldBase + worldSize, pos);

    public void AddToCell(int cellIdx, int id)
    {
        if (GetCell(cellIdx) is not { } cell) return;
        var free = cell.IndexOf(-1);
        if (free < 0) cell.Add(id);
        else cell[free] = id;
    }

    /// <summary>Lists a circle in the cell of a point, whose number it gives.</summary>
    public int AddToCell(float x, float y, int id)
    {
        var cellIdx = GetCellIndex(new Vector2(x, y));
        AddToCell(cellIdx, id);
        return cellIdx;
    }

    /// <summary>Leaves a free place, so that no other entry moves.</summary>
    public void RemoveFromCell(int cellIdx, int id)
    {
        if (GetCell(cellIdx) is { } cell && cell.IndexOf(id) is >= 0 and var place) cell[place] = -1;
    }
}
