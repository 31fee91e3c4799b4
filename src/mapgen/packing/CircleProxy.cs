namespace Trelm.MapGen;

/// <summary>A circle of a <see cref="CirclePackingCells"/>.</summary>
public class CircleProxy
{
    /// <summary>Index in <see cref="CirclePackingCells.circles"/>.</summary>
    public int id;

    public Vector2 center;

    /// <summary>The sum of all pushes from overlapping circles in the current pass.</summary>
    public Vector2 force;

    public float radius = 1f;

    /// <summary>Index of the cell that contains the circle. It is -1 when the circle lies outside the rectangle or was removed.</summary>
    public int cellIndex = -1;

    /// <summary>True when another circle has pushed this one in the current pass.</summary>
    public bool dirty;

    /// <summary>When true, this circle removes the circles that it covers. It neither pushes others nor is pushed.</summary>
    public bool exclude;

    /// <summary>When true, <see cref="CirclePackingCells.Process"/> does not move this circle.</summary>
    public bool permanent;

    /// <summary>
    /// True to display the circle although it removes others (<see cref="exclude"/>). Such circles are usually not displayed.
    /// </summary>
    public bool showExclude;

    /// <summary>True to display the circle although it is <see cref="permanent"/>. Permanent circles are usually not displayed.</summary>
    public bool showPermanent;

    /// <summary>A number that callers can give to the circle. It has no effect on the packing.</summary>
    public short circleType;

    /// <summary>True if a tool should display the circle.</summary>
    public bool canShow => cellIndex >= 0 && (!exclude || showExclude) && (!permanent || showPermanent);
}
