using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A player's villages on a map, with the border around them.</summary>
public sealed partial class AreaUnion(int id, AreaCollectionInstance collectionInst) : IDisposable
{
    /// <summary>The player.</summary>
    public readonly int id = id;

    public readonly AreaCollectionInstance collectionInst = collectionInst;

    /// <summary>In the order in which they joined.</summary>
    public readonly List<AreaInstance> areas = new(8);

    public Color innerColor = new(1f, 0f, 0f), outerColor = new(0f, 1f, 1f);

    public readonly List<BorderProxy> borderProxies = new(8);

    public byte runtimeFlags;

    public AreaCollection collection => collectionInst.collection;

    /// <summary>One of its villages is in view.</summary>
    public bool isVisible { get => BitSet.GetBit(runtimeFlags, 0) != 0; set => BitSet.SetBit(ref runtimeFlags, 0, value ? 1 : 0); }

    /// <summary>Cleared whenever the border changes.</summary>
    public bool isMeshGenerated { get => BitSet.GetBit(runtimeFlags, 1) != 0; set => BitSet.SetBit(ref runtimeFlags, 1, value ? 1 : 0); }

    public void Clear() { }
    public void ExpandAreas(List<int> areaIdxs) { }
    public void ExpandArea(AreaInstance area, bool isBase, bool animating) { }
    public void ExpandAreaObstructed(AreaInstance area) { }
    public void CollapseArea(AreaInstance area, bool animating) { }
    public void CollapseAreaObstructed(AreaInstance area) { }
    public bool IsNeighbourBaseReachable(AreaInstance areaInst) => false;
    public void UpdateBorderReachable() { }
    public void Dispose() { }
}
