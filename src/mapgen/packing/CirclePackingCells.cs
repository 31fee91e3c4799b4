using Trelm.Foundation;

namespace Trelm.MapGen;

/// <summary>
/// Distributes circles over a rectangle so that they do not overlap. Tools use this to place objects such as villages or groves evenly, but
/// at random.
/// </summary>
/// <remarks>
/// The rectangle is divided into cells, and only circles in neighbouring cells are compared. So a cell must be at least as wide as the
/// largest circle.
/// </remarks>
public partial class CirclePackingCells(CirclePackingCells.RandomMethod method)
{
    /// <summary>Circles may overlap by this distance. They are not pushed apart any further.</summary>
    public const float EPSILON = 0.01f;

    /// <summary>
    /// Processing stops after this many passes, because some packings never settle. Even a dense packing that does settle takes only
    /// hundreds of passes.
    /// </summary>
    const int MaxPasses = 10_000;

    public readonly List<CircleProxy> circles = new(2048);

    /// <summary>A colour for each circle, in which a tool can display it.</summary>
    public readonly List<Color> colors = [];

    public readonly RandomMethod randomMethod = method;
    public ExcludeMethod excludeMethod;

    /// <summary>Has no effect. The value is only kept for callers that set it, such as <see cref="CirclePackingDemo"/>.</summary>
    public Vector2 booster = new(2f);

    /// <summary>The corner of the rectangle with the lowest coordinates.</summary>
    public Vector2 worldBase { get; private set; }

    /// <summary>Width and height of the rectangle.</summary>
    public Vector2 worldSize { get; private set; }

    /// <summary>Width and height of a cell.</summary>
    public Vector2 cellSize { get; private set; }

    /// <summary>
    /// The lowest and the highest random enlargement of a circle. At 0.5, its radius is 50% larger than <see cref="basicCircleRadius"/>.
    /// </summary>
    public Vector2 spacing { get; private set; }

    /// <summary>The radius of a circle without its random enlargement.</summary>
    public float basicCircleRadius { get; private set; }

    /// <summary>Number of cells along x and y.</summary>
    public Int2 cellsSize { get; private set; }
    public int cellCount { get; private set; }

    /// <summary>The ids of the circles in each cell. An entry of -1 is a free place.</summary>
    public List<int>[] cells { get; private set; } = [];

    /// <summary>Where the circles are placed at first: anywhere, in the places of a grid, or in the places of two shifted grids.</summary>
    public enum RandomMethod { Normal, Grid, Scaled }

    /// <summary>Which circles an exclusion removes: all that it touches, or only those whose centre lies inside it.</summary>
    public enum ExcludeMethod { Overlapped, ContainCenter }

    /// <summary>Sets the rectangle, divides it into empty cells, and removes all circles.</summary>
    /// <param name="radius">Radius of the circles that will be created, without their random enlargement.</param>
    /// <param name="tile">Width and height of a cell.</param>
    public void InitCell(Vector2 origin, Vector2 size, float radius, float tile)
    {
        worldBase = origin;
        worldSize = size;
        basicCircleRadius = radius;
        cellSize = new(tile);
        cellsSize = new((int)MathF.Ceiling(size.X / tile), (int)MathF.Ceiling(size.Y / tile));
        cellCount = cellsSize.X * cellsSize.Y;
        // Allocate room for one circle per radius along each side of a cell. This is four times as many circles as fit side by side, so
        // there is also room for circles that still overlap.
        var circlesAlongSide = MathF.Ceiling(tile / radius);
        var expectedCircles = (int)(circlesAlongSide * circlesAlongSide);
        cells = new List<int>[cellCount];
        for (var i = 0; i < cells.Length; i++) cells[i] = new(MathUtils.CeilPowerOf2(expectedCircles));
        circles.Clear();
    }

    /// <summary>Adds a circle, which gets a new id, to the list and to the cell at its position.</summary>
    public void AddCircle(CircleProxy circle)
    {
        circle.id = circles.Count;
        circles.Add(circle);
        circle.cellIndex = AddToCell(circle.center.X, circle.center.Y, circle.id);
    }

    /// <summary>Updates the cell of a circle after the circle has moved.</summary>
    public void UpdateCircle(int idx)
    {
        var circle = circles[idx];
        var isInMap = IsInMap(circle.center);
        if (isInMap && IsInCell(circle.cellIndex, circle.center)) return;
        RemoveFromCell(circle.cellIndex, idx);
        circle.cellIndex = isInMap ? AddToCell(circle.center.X, circle.center.Y, idx) : -1;
    }

    /// <summary>Returns the circle with an id, or null when there is none.</summary>
    public CircleProxy? GetCircle(int idx) => (uint)idx < (uint)circles.Count ? circles[idx] : null;

    /// <summary>
    /// Returns the first circle whose centre is no farther from a point than <see cref="basicCircleRadius"/>, or null when there is none.
    /// </summary>
    public CircleProxy? GetCircle(float x, float y)
    {
        var point = new Vector2(x, y);
        var cell = GetCellCoord(point);
        // Points outside the rectangle also find the circles near its border. Only a point that is both left of and below the rectangle
        // never finds one. There is no technical reason for this exception, but callers may rely on it.
        if (cell is { X: < 0, Y: < 0 }) return null;
        // The ids also contain -1 for each free place in a cell.
        foreach (var id in TravelCircle(x, y, extendCell: 1))
            if (id >= 0 && Vector2.Distance(circles[id].center, point) <= basicCircleRadius) return circles[id];
        return null;
    }

    /// <summary>
    /// Removes a circle from its cell, so that it no longer takes part. It stays in <see cref="circles"/>, so that the ids of other circles
    /// do not change.
    /// </summary>
    public void RemoveCircle(int cidx)
    {
        RemoveFromCell(circles[cidx].cellIndex, cidx);
        circles[cidx].cellIndex = -1;
    }

    /// <summary>Deletes all circles that match the filter. The remaining circles get new ids.</summary>
    public void RemoveCircles(Predicate<CircleProxy> filter)
    {
        // The new id of each circle, or -1 for a deleted one.
        var newIds = new int[circles.Count];
        var keptCount = 0;
        for (var i = 0; i < circles.Count; i++) newIds[i] = filter(circles[i]) ? -1 : keptCount++;
        circles.RemoveAll(circle => newIds[circle.id] < 0);
        for (var i = 0; i < circles.Count; i++) circles[i].id = i;
        // Write the new ids to the cells. Entries of deleted circles and free places are removed.
        foreach (var cell in cells)
        {
            var keptInCell = 0;
            for (var i = 0; i < cell.Count; i++)
            {
                var isFreePlace = cell[i] < 0;
                var newId = isFreePlace ? -1 : newIds[cell[i]];
                if (newId >= 0) cell[keptInCell++] = newId;
            }
            cell.RemoveRange(keptInCell, cell.Count - keptInCell);
        }
    }

    /// <summary>Returns all circles in the cells that a rectangle touches, and in the cells next to them.</summary>
    public IEnumerable<CircleProxy> TravelCircle(Vector2 min, Vector2 max)
    {
        Int2 from = GetCellCoord(min), to = GetCellCoord(max);
        for (var y = from.Y - 1; y <= to.Y + 1; y++)
            for (var x = from.X - 1; x <= to.X + 1; x++)
                foreach (var id in GetCell(GetCellIndex(new Int2(x, y))) ?? [])
                    if (id >= 0) yield return circles[id];
    }

    /// <summary>
    /// Returns the ids of the circles in the cells around a point. When a circle leaves a cell, a -1 remains in the list of this cell. This
    /// method returns these numbers as well.
    /// </summary>
    public IEnumerable<int> TravelCircle(float x, float y, int extendCell)
    {
        var center = GetCellCoord(new Vector2(x, y));
        for (var row = center.Y - extendCell; row <= center.Y + extendCell; row++)
            for (var column = center.X - extendCell; column <= center.X + extendCell; column++)
                foreach (var id in GetCell(GetCellIndex(new Int2(column, row))) ?? []) yield return id;
    }

    /// <summary>Returns the column and row of the cell at a position, which can lie outside the grid.</summary>
    public Int2 GetCellCoord(Vector2 pos)
    {
        var column = (int)MathF.Floor((pos.X - worldBase.X) / cellSize.X);
        var row = (int)MathF.Floor((pos.Y - worldBase.Y) / cellSize.Y);
        return new(column, row);
    }

    /// <summary>Returns the column and row of a cell, or (-1, -1) when there is no such cell.</summary>
    public Int2 GetCellCoord(int cellIdx)
    {
        var isInGrid = (uint)cellIdx < (uint)cellCount;
        return isInGrid ? new(cellIdx % cellsSize.X, cellIdx / cellsSize.X) : new(-1, -1);
    }

    /// <summary>Returns the index of a cell, or -1 outside the grid.</summary>
    public int GetCellIndex(Int2 coord)
    {
        var isInGrid = (uint)coord.X < (uint)cellsSize.X && (uint)coord.Y < (uint)cellsSize.Y;
        return isInGrid ? coord.X + coord.Y * cellsSize.X : -1;
    }

    public int GetCellIndex(Vector2 pos) => GetCellIndex(GetCellCoord(pos));

    /// <summary>Returns the ids of the circles in a cell, or null outside the grid.</summary>
    public List<int>? GetCell(int cellIdx) => (uint)cellIdx < (uint)cellCount ? cells[cellIdx] : null;

    /// <summary>Returns the position of the corner of a cell with the lowest coordinates.</summary>
    public Vector2 GetCellPos(Int2 coord) => worldBase + new Vector2(coord.X, coord.Y) * cellSize;
    public Vector2 GetCellPos(int cellIdx) => GetCellPos(GetCellCoord(cellIdx));

    public bool IsInCell(int cellIdx, Vector2 pos)
    {
        if (GetCell(cellIdx) is null) return false;
        var corner = GetCellPos(cellIdx);
        return MathUtils.PointInAABB(corner, corner + cellSize, pos);
    }

    public bool IsInMap(Vector2 pos) => MathUtils.PointInAABB(worldBase, worldBase + worldSize, pos);

    /// <summary>Adds a circle to the list of a cell. The list grows if it has no free place. Outside the grid, nothing happens.</summary>
    public void AddToCell(int cellIdx, int id)
    {
        if (GetCell(cellIdx) is not { } cell) return;
        var free = cell.IndexOf(-1);
        if (free < 0) cell.Add(id);
        else cell[free] = id;
    }

    /// <summary>Adds a circle to the cell at a point, and returns the index of this cell.</summary>
    public int AddToCell(float x, float y, int id)
    {
        var cellIdx = GetCellIndex(new Vector2(x, y));
        AddToCell(cellIdx, id);
        return cellIdx;
    }

    /// <summary>Removes a circle from a cell. Its entry becomes a free place, so that no other entry moves.</summary>
    public void RemoveFromCell(int cellIdx, int id)
    {
        if (GetCell(cellIdx) is { } cell && cell.IndexOf(id) is >= 0 and var place) cell[place] = -1;
    }
}
