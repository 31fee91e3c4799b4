namespace Trelm.MapGen;

/// <summary>A way between two points, from the lower number to the higher.</summary>
public sealed class NaviPath
{
    public float pathLength;
    public List<int> pathNodes = [];
}
