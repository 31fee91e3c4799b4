namespace Trelm.MapGen;

/// <summary>
/// A path between two points of a <see cref="NaviGrid"/>. It is stored in the direction from the lower index to the higher.
/// </summary>
public sealed class NaviPath
{
    public float pathLength;

    /// <summary>Indices of the points on the path.</summary>
    public List<int> pathNodes = [];
}
