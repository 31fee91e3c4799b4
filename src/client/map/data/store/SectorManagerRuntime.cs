namespace Trelm.Map;

/// <summary>The store of the running game. It also shows the large decorations, which are seen from afar.</summary>
public sealed class SectorManagerRuntime : SectorManagerT<MapNode>
{
    public SectorManagerRuntime(MapInfo? info, World2D? world) : base(info) { }

    /// <summary>The map's villages; null for a map without.</summary>
    public AreaCollection? areaCollection { get; private set; }

    /// <summary>False also where the node is not loaded.</summary>
    public bool IsReachable(int x, int y) => GetNode(x, y).isReachable;

    public void HideAllForegrounds() { }
}
