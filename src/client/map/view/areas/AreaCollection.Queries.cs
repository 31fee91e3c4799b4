namespace Trelm.Map;

public sealed partial class AreaCollection
{
    /// <summary>Shared by everything that traces borders or walks over nodes; one at a time.</summary>
    public static readonly List<int> cacheBorders = new(1024), cacheNodes = new(1024);

    /// <inheritdoc cref="cacheBorders"/>
    public static readonly List<Vector2> cacheBorderPosition = new(1024), cacheBorderSplines = new(1024);

    /// <inheritdoc cref="cacheBorders"/>
    public static readonly PropertyBlock materialPB = new(), generateGradientPB = new(), drawAnimUnionPB = new();

    public Int2 min => pivot;
    public Int2 max => pivot + size - Int2.One;

    public Int2 GetLocalCoord(int localIdx) => new(localIdx % size.X, localIdx / size.X);

    /// <summary>-1 outside.</summary>
    public int GetLocalIndex(int localX, int localY) => (uint)localX < (uint)size.X && (uint)localY < (uint)size.Y ? localX + localY * size.X : -1;

    public Area? GetAreaFromIdx(int areaIdx) => (uint)areaIdx < (uint)areas.Count ? areas[areaIdx] : null;

    /// <summary>The village, from 0, of a node of the map; -1 for none.</summary>
    public int GetAreaID(int x, int y) => -1;

    public AreaPath? GetAreaPath(int areaFrom, int areaTo) => null;

    /// <summary>Traces the village's border, side by side, clockwise.</summary>
    public void GetAreaBorder(int areaIdx, List<int> borders) => borders.Clear();

    /// <summary>Traces a border from a side on; true when it has closed.</summary>
    /// <param name="checkIsBorder">Whether a border runs between two nodes.</param>
    public bool CollectNodeEdge(List<int> borders, int idx, int enterDir, Func<int, int, bool> checkIsBorder) => false;

    /// <summary>The village's nodes, from its middle outwards.</summary>
    public List<int> GetAreaNodes(int areaIdx)
    {
        cacheNodes.Clear();
        return cacheNodes;
    }

    /// <summary>Fills the list with the points in a rectangle of nodes, both corners included.</summary>
    public static void GetFogPointsIn(Int2 min, Int2 max, List<AreaFogPoint>? points, List<AreaFogPoint> outPoints) => outPoints.Clear();
}
