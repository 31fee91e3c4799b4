namespace Trelm.MapGen;

/// <summary>
/// A path between two points of a <see cref="NaviGrid"/>. It is stored in the direction from the lower index to the higher.
/// </summary>
public sealed class NaviPath
{
    public float pathLength;
    public List<int> pathNodes = [];
}
