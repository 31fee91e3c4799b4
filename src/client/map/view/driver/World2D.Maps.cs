using Trelm.Content;
using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Map;

// The maps of the world: which are loaded, where they lie, and which is shown.
public sealed partial class World2D
{
    const int Dungeon = 2;

    /// <summary>The nodes of the world, which all maps share.</summary>
    public static HexagonMap HexWorld;

    /// <summary>By the kind of load; any other lies in the middle of the world.</summary>
    static readonly Vector2[] loadMapWorldPos = [new(6000f, 6000f), new(18000f, 6000f), new(6000f, 18000f)];

    /// <summary>By path; null for one that could not be loaded.</summary>
    readonly OrderedDictionary<string, MapInfo?> mapInfos = [];
    readonly OrderedDictionary<int, SectorManagerInstance> mapInstances = [];

    /// <summary>Frames until the first map is drawn: to read it takes one of its own.</summary>
    int framesLeft;

    /// <summary>Units take the colours of the ground.</summary>
    public static Action<BiomeType>? BiomeChanged { get; set; }

    /// <summary>The map that is shown; null before any is loaded.</summary>
    public SectorManagerInstance? mapInst { get; private set; }

    /// <summary>The map that is shown is a dungeon.</summary>
    public bool inDungeon => mapInst is { isDungeon: true };

    /// <summary>Lays out the nodes of the world; before any map is loaded.</summary>
    [Exposed] public static void InitHexgonMap(int width, int height, float gridInnerRadius) => HexWorld.Init(new(width, height), gridInnerRadius);

    /// <summary>Loads a map and places it; a known id is placed anew. The first map is shown at once. Null where it can't be had.</summary>
    /// <param name="pivotX">The node of the world where the map begins.</param>
    /// <param name="loadType">Chooses its place in the world; 2 for a dungeon.</param>
    [Exposed]
    public SectorManagerInstance? LoadMap(int id, string assetPath, int pivotX, int pivotY, int loadType)
    {
        if (FindOrMake(id, assetPath) is not { } map) return null;
        Place(map, new(pivotX, pivotY), (uint)loadType < (uint)loadMapWorldPos.Length ? loadMapWorldPos[loadType] : default);
        map.isDungeon = loadType == Dungeon;
        if (mapInst is null)
        {
            SetCurrentMap(id);
            framesLeft = 2;
        }
        OnMapLoaded?.Invoke();
        if (!App.IsPlaying) return map;
        var (first, end, origin) = (map.virtualNodePivot, map.virtualNodePivot + new Int2(map.mapData.MapWidth, map.mapData.MapHeight), map.HexOrigin);
        LuaFunctionCallUtil.Call(LuaMgr.Running?.OnMapLoaded, id, (uint)first.X, (uint)first.Y, (uint)end.X, (uint)end.Y, origin.X, origin.Y);
        return map;
    }

    /// <inheritdoc cref="LoadMap"/>
    [Exposed]
    public void LoadMapAsync(int id, string assetPath, int pivotX, int pivotY, int loadType)
    {
        if (mapInfos.ContainsKey(assetPath)) LoadMap(id, assetPath, pivotX, pivotY, loadType);
        else
            ResourcesMgr.Instance.LoadAsync<MapInfo>(assetPath, info =>
            {
                // the world may have gone meanwhile, and another load of the same map may have come first
                if (!this.IsAlive()) return;
                if (!mapInfos.ContainsKey(assetPath)) Take(assetPath, info);
                LoadMap(id, assetPath, pivotX, pivotY, loadType);
            });
    }

    /// <summary>Shows a map that is in memory already, alone in the middle of the world.</summary>
    public SectorManagerInstance LoadMapInfo(MapInfo info)
    {
        info.Init(gridInnerRadius, editorMode: false, this);
        mapInfos[info.mapAssetPath ?? ""] = info;
        var map = mapInstances[0] = new(this, info, 0);
        map.Teleport(0, 0, default);
        SetCurrentMap(0);
        return map;
    }

    /// <summary>Shows another map; one that doesn't exist changes nothing.</summary>
    [Exposed]
    public void SetCurrentMap(int id)
    {
        if (GetMapFromID(id) is { } map && map != mapInst)
        {
            mapInst?.CleanForegrounds();
            mapInst = map;
            PublishPlace(map);
            BiomeChanged?.Invoke(map.mapInfo.biomeType);
        }
        QualityCtrlMgr.Instance.RefreshFeature(FeatureType.Water);
        QualityCtrlMgr.Instance.RefreshFeature(FeatureType.Terrain);
    }

    /// <summary>Lets everything come at once that the last frame would have shown; true when nothing is left to wait for. Made for loading screens.</summary>
    [Exposed] public bool CompleteView() => framesLeft == 0 && ForegroundJobParam.GetCoroutines(visible: true).Finish();

    [Exposed]
    public void UnloadMap(int id)
    {
        if (mapInstances.Remove(id, out var map))
        {
            var info = map.mapInfo;
            TakeDown(map);
            map.Dispose();
            if (map == mapInst) mapInst = null;
            if (info.refCount <= 1) Forget(info);
        }
        OnMapUnloaded?.Invoke();
        if (App.IsPlaying) LuaFunctionCallUtil.Call(LuaMgr.Running?.OnMapUnloaded, id);
    }

    /// <summary>A city's map; for an unknown one, that of city 0.</summary>
    public SectorManagerInstance? GetMapFromID(int id) =>
        mapInst?.id == id ? mapInst : mapInstances.TryGetValue(id, out var map) || mapInstances.TryGetValue(0, out map) ? map : null;

    /// <summary>What stands on a map that is shown moves with it.</summary>
    void Place(SectorManagerInstance map, Int2 pivot, Vector2 middle)
    {
        var isMoved = map == mapInst && (map.virtualNodePivot, map.worldPivot) != (pivot, middle);
        if (isMoved) map.CleanForegrounds();
        map.Teleport(pivot.X, pivot.Y, middle);
        if (isMoved) PublishPlace(map);
    }

    /// <summary>Tells the shaders where the map lies; its ground is baked anew.</summary>
    void PublishPlace(SectorManagerInstance map)
    {
        ShaderGlobals.SetVector(MapShader.HexOrigin, new(map.HexOrigin, 0f, 0f));
        ShaderGlobals.SetVector(MapShader.HexToWorld, map.HexToWorldM);
        ShaderGlobals.SetVector(MapShader.HexFromWorld, map.HexFromWorldM);
        ShaderGlobals.SetVector(MapShader.WorldBounds, new(map.worldMin, 1f / map.mapData.MapSize.X, 1f / map.mapData.MapSize.Y));
        (lastRenderNodeMin, lastRenderNodeMax) = (default, default);
    }

    SectorManagerInstance? FindOrMake(int id, string path)
    {
        if (mapInstances.TryGetValue(id, out var known)) return known;
        if (!mapInfos.TryGetValue(path, out var info)) info = Take(path, ResourcesMgr.Instance.Load<MapInfo>(path, autoRef: true));
        if (!info.IsAlive() || info.mapData is null)
        {
            DebugUtil.LogE($"LoadMapInfo: {path} Failed.");
            return null;
        }
        return mapInstances[id] = new(this, info, id);
    }

    /// <summary>A map that can't be had isn't looked for again.</summary>
    MapInfo? Take(string path, MapInfo? info)
    {
        if (info.IsAlive()) info.Init(gridInnerRadius, editorMode: false, this);
        return mapInfos[path] = info;
    }

    /// <summary>What stands on a map's nodes would stay in the world, its coast in the heights, and its borders in memory.</summary>
    void TakeDown(SectorManagerInstance map)
    {
        // the same map may be shown in another place
        if (map == mapInst) map.CleanForegrounds();
        map.collectionInst?.ClearUnions();
    }

    void Forget(MapInfo info)
    {
        for (var i = mapInfos.Count - 1; i >= 0; i--)
            if (ReferenceEquals(mapInfos.GetAt(i).Value, info)) mapInfos.RemoveAt(i);
        ResourcesMgr.Instance.Unload(info);
        info.Dispose();
    }

    void DisposeMaps()
    {
        foreach (var map in mapInstances.Values) TakeDown(map);
        foreach (var info in mapInfos.Values) info?.Dispose();
    }
}
