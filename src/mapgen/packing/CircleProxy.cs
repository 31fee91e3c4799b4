namespace Trelm.MapGen;

/// <summary>A circle on its way to a place without overlaps.</summary>
public class CircleProxy
{
    /// <summary>Its place in the list of circles.</summary>
    public int id;

    public Vector2 center;

    /// <summary>What has pushed it in this pass.</summary>
    public Vector2 force;

    public float radius = 1f;

    /// <summary>The cell that lists it; -1 outside the rectangle and where an exclusion covers it.</summary>
    public int cellIndex = -1;

    public bool dirty;

    /// <summary>Takes away what it covers, and pushes nobody.</summary>
    public bool exclude;

    /// <summary>Stays where it is.</summary>
    public bool permanent;

    public bool showExclude, showPermanent;

    /// <summary>For callers.</summary>
    public short circleType;

    public bool canShow => cellIndex >= 0 && (!exclude || showExclude) && (!permanent || showPermanent);
}
