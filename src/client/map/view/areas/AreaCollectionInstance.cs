namespace Trelm.Map;

/// <summary>The villages of a city in play, and the territories that they form.</summary>
public sealed partial class AreaCollectionInstance
{
    public readonly SectorManagerInstance mapInst;
    public readonly AreaCollection collection;

    /// <summary>In the collection's order.</summary>
    public readonly List<AreaInstance> areaInsts;

    public readonly OrderedDictionary<int, AreaUnion> areaUnions = [];

    public AreaCollectionInstance(SectorManagerInstance mapInst, AreaCollection collection)
    {
        (this.mapInst, this.collection) = (mapInst, collection);
        areaInsts = [.. collection.areas.Select(static area => new AreaInstance(area))];
    }

    /// <summary>By its number from 0; null for an unknown one.</summary>
    public AreaInstance? GetAreaFromIdx(int areaIdx) => (uint)areaIdx < (uint)areaInsts.Count ? areaInsts[areaIdx] : null;

    /// <summary>Of a node of the map.</summary>
    public AreaInstance? GetAreaFromNode(int x, int y) => null;

    /// <summary>The village, from 0, of a node of the map; -1 for none.</summary>
    public int GetAreaIdx(int x, int y) => -1;

    public AreaUnion? GetUnion(int unionId, bool createIfNotExist) => null;

    /// <summary>Makes the territory anew from these villages.</summary>
    public void InitUnion(int unionId, List<int> baseIdxs, List<int> otherIdxs) { }

    public void SetUnionColor(int unionId, Color inner, Color outer) { }

    /// <summary>False where the territory has the village already.</summary>
    public bool ExpandUnion(int unionId, int areaIdx, bool isBase, bool animating) => false;

    /// <summary>False where no territory has the village.</summary>
    public bool CollapseUnion(int unionId, int areaIdx, bool animating) => false;

    public void ClearUnions() { }

    /// <summary>Whether a way over neighbours leads to a base.</summary>
    public bool IsConnectedToUnion(int unionId, int areaIdx) => false;

    /// <summary>Once a frame: finds the villages in view, given by nodes of the map, and lets animations go on.</summary>
    public void Update(List<AreaInstance> refAreas, Int2 viewMin, Int2 viewMax) { }
}
