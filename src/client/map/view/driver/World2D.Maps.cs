using Trelm.Content;
using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Map;

// Loads, places and unloads the maps of the world, and selects the one that is shown.
public sealed partial class World2D
{
    /// <summary>Load type (see <see cref="LoadMap"/>) of the map with which a scene begins.</summary>
    const int SceneMap = 0;

    /// <summary>Load type (see <see cref="LoadMap"/>) of a dungeon, which is a small separate map.</summary>
    const int Dungeon = 2;

    /// <summary>The grid of nodes that all maps of the world share.</summary>
    public static HexagonMap HexWorld;

    /// <summary>
    /// Position of a map's centre in the world, indexed by the load type: 0 and 1 for ordinary maps, 2 for a dungeon. Maps with any other
    /// load type are centred on the origin.
    /// </summary>
    static readonly Vector2[] loadMapWorldPos = [new(6000f, 6000f), new(18000f, 6000f), new(6000f, 18000f)];

    /// <summary>Loaded map assets by path. The value is null for an asset that could not be loaded.</summary>
    readonly OrderedDictionary<string, MapInfo?> mapInfos = [];

    /// <summary>The loaded maps by their id.</summary>
    readonly OrderedDictionary<int, SectorManagerInstance> mapInstances = [];

    /// <summary>
    /// Number of frames until the first map is drawn. The frame in which the map is loaded already takes long, so drawing begins in the
    /// next one.
    /// </summary>
    int framesUntilFirstDraw;

    /// <summary>Called with the kind of ground when another map is shown, so that units can adapt their colours.</summary>
    public static Action<BiomeType>? BiomeChanged { get; set; }

    /// <summary>The map that is shown, or null while none is loaded.</summary>
    public SectorManagerInstance? mapInst { get; private set; }

    /// <summary>True when the map that is shown is a dungeon.</summary>
    public bool inDungeon => mapInst is { isDungeon: true };

    /// <summary>Sets up the grid of nodes that all maps share. This must happen before any map is loaded.</summary>
    [Exposed]
    public static void InitHexgonMap(int width, int height, float gridInnerRadius) => HexWorld.Init(new(width, height), gridInnerRadius);

    /// <summary>
    /// Loads a map and places it in the world, or moves it there if the id is loaded already. The first map is shown at once. Returns null
    /// when the map cannot be loaded.
    /// </summary>
    /// <param name="pivotX">Column of the world's grid at which the map begins.</param>
    /// <param name="pivotY">Row of the world's grid at which the map begins.</param>
    /// <param name="loadType">
    /// Selects the position of the map's centre on the ground, which does not depend on the place in the grid: 0, 1 and 2 stand for the
    /// positions in <see cref="loadMapWorldPos"/>, and any other value for the origin. A map with the value 2 is a dungeon.
    /// </param>
    [Exposed]
    public SectorManagerInstance? LoadMap(int id, string assetPath, int pivotX, int pivotY, int loadType)
    {
        if (FindOrCreateMap(id, assetPath) is not { } map) return null;
        var isKnownLoadType = (uint)loadType < (uint)loadMapWorldPos.Length;
        MoveMap(map, new(pivotX, pivotY), isKnownLoadType ? loadMapWorldPos[loadType] : default);
        map.isDungeon = loadType == Dungeon;
        if (mapInst is null)
        {
            SetCurrentMap(id);

            // Start to draw the map in the next frame. The countdown includes the current one.
            framesUntilFirstDraw = 2;
        }
        OnMapLoaded?.Invoke();
        if (!App.IsPlaying) return map;
        // Tell the scripts which part of the world's grid the map covers, and where its first node lies on the ground.
        var firstNode = map.virtualNodePivot;
        var endNode = firstNode + new Int2(map.mapData.MapWidth, map.mapData.MapHeight);
        var origin = map.HexOrigin;
        LuaFunctionCallUtil.Call(LuaMgr.Running?.OnMapLoaded, id,
            (uint)firstNode.X, (uint)firstNode.Y, (uint)endNode.X, (uint)endNode.Y, origin.X, origin.Y);
        return map;
    }

    /// <summary>Loads a map in the background, and then does the same as <see cref="LoadMap"/>.</summary>
    /// <inheritdoc cref="LoadMap"/>
    [Exposed]
    public void LoadMapAsync(int id, string assetPath, int pivotX, int pivotY, int loadType)
    {
        if (mapInfos.ContainsKey(assetPath))
        {
            LoadMap(id, assetPath, pivotX, pivotY, loadType);
            return;
        }
        ResourcesMgr.Instance.LoadAsync<MapInfo>(assetPath, info =>
        {
            // The world may have been destroyed while this asset was loading.
            if (!this.IsAlive()) return;
            // Another call may have loaded the same asset in the meantime. Then keep the first copy.
            if (!mapInfos.ContainsKey(assetPath)) AddMapInfo(assetPath, info);
            LoadMap(id, assetPath, pivotX, pivotY, loadType);
        });
    }

    /// <summary>Shows a map asset that is already in memory, centred on the origin of the world.</summary>
    public SectorManagerInstance LoadMapInfo(MapInfo info)
    {
        info.Init(gridInnerRadius, editorMode: false, this);
        mapInfos[info.mapAssetPath ?? ""] = info;
        var map = new SectorManagerInstance(this, info, cid: 0);
        mapInstances[0] = map;
        map.Teleport(x: 0, y: 0, realWorldPos: default);
        SetCurrentMap(0);
        return map;
    }

    /// <summary>Shows another loaded map. For an unknown id, this is the map with id 0, if there is one.</summary>
    [Exposed]
    public void SetCurrentMap(int id)
    {
        if (GetMapFromID(id) is { } map && map != mapInst)
        {
            mapInst?.CleanForegrounds();
            mapInst = map;
            PassPositionToShaders(map);
            BiomeChanged?.Invoke(map.mapInfo.biomeType);
        }
        // Apply the quality settings to the materials of the new map.
        QualityCtrlMgr.Instance.RefreshFeature(FeatureType.Water);
        QualityCtrlMgr.Instance.RefreshFeature(FeatureType.Terrain);
    }

    /// <summary>
    /// Shows all decorations that still wait for their turn at once, instead of a few in each frame. Returns true when nothing is left to
    /// wait for. Loading screens use this to reveal a complete map.
    /// </summary>
    [Exposed] public bool CompleteView() => framesUntilFirstDraw == 0 && ForegroundJobParam.GetCoroutines(visible: true).Finish();

    /// <summary>
    /// Removes a map from the world, and unloads its asset if no other map uses it. Then reports to the listeners of
    /// <see cref="OnMapUnloaded"/> and to the scripts that no map has this id any more, even if there was none before.
    /// </summary>
    [Exposed]
    public void UnloadMap(int id)
    {
        if (mapInstances.Remove(id, out var map))
        {
            var info = map.mapInfo;
            RemoveFromWorld(map);
            map.Dispose();
            if (map == mapInst) mapInst = null;
            // The asset counts as a user of itself, so a single user means that no map is left.
            var isAssetUnused = info.refCount <= 1;
            if (isAssetUnused) UnloadMapInfo(info);
        }
        OnMapUnloaded?.Invoke();
        if (App.IsPlaying) LuaFunctionCallUtil.Call(LuaMgr.Running?.OnMapUnloaded, id);
    }

    /// <summary>Returns the loaded map with an id. For an unknown id, returns the map with id 0, or null if there is none.</summary>
    public SectorManagerInstance? GetMapFromID(int id)
    {
        if (mapInst?.id == id) return mapInst;
        if (mapInstances.TryGetValue(id, out var map)) return map;
        return mapInstances.TryGetValue(0, out var firstMap) ? firstMap : null;
    }

    /// <summary>
    /// Moves a map in the world. If the map is shown, its decorations are removed first, and appear again at the new position.
    /// </summary>
    void MoveMap(SectorManagerInstance map, Int2 pivot, Vector2 centre)
    {
        var hasMoved = map.virtualNodePivot != pivot || map.worldPivot != centre;
        var hasShownMapMoved = map == mapInst && hasMoved;
        if (hasShownMapMoved) map.CleanForegrounds();
        map.Teleport(pivot.X, pivot.Y, centre);
        if (hasShownMapMoved) PassPositionToShaders(map);
    }

    /// <summary>Passes the position of the map to the shaders, and makes the next frame redraw the height map.</summary>
    void PassPositionToShaders(SectorManagerInstance map)
    {
        ShaderGlobals.SetVector(MapShader.HexOrigin, new(map.HexOrigin, 0f, 0f));
        ShaderGlobals.SetVector(MapShader.HexToWorld, map.HexToWorldM);
        ShaderGlobals.SetVector(MapShader.HexFromWorld, map.HexFromWorldM);
        ShaderGlobals.SetVector(MapShader.WorldBounds, new(map.worldMin, 1f / map.mapData.MapSize.X, 1f / map.mapData.MapSize.Y));
        // The next frame compares the nodes in view with these values. The difference makes it redraw the height map.
        lastRenderNodeMin = default;
        lastRenderNodeMax = default;
    }

    /// <summary>
    /// Returns the map with an id. If there is none yet, creates it from its asset, or returns null if the asset cannot be loaded.
    /// </summary>
    SectorManagerInstance? FindOrCreateMap(int id, string path)
    {
        if (mapInstances.TryGetValue(id, out var existingMap)) return existingMap;
        if (!mapInfos.TryGetValue(path, out var info)) info = AddMapInfo(path, ResourcesMgr.Instance.Load<MapInfo>(path, autoRef: true));
        if (!info.IsAlive() || info.mapData is null)
        {
            DebugUtil.LogE($"LoadMapInfo: {path} Failed.");
            return null;
        }
        var map = new SectorManagerInstance(this, info, id);
        mapInstances[id] = map;
        return map;
    }

    /// <summary>
    /// Initialises a loaded map asset and stores it under its path. If loading has failed, null is stored, so that the asset is not loaded
    /// again.
    /// </summary>
    MapInfo? AddMapInfo(string path, MapInfo? info)
    {
        if (info.IsAlive()) info.Init(gridInnerRadius, editorMode: false, this);
        mapInfos[path] = info;
        return info;
    }

    /// <summary>
    /// Removes what a map has added to the world: its decorations, its coast in the height map, and the borders of its territories.
    /// </summary>
    void RemoveFromWorld(SectorManagerInstance map)
    {
        // Only the shown map has decorations in the world. Two maps can share one asset, so cleaning up a hidden one could remove the
        // decorations of the shown one.
        if (map == mapInst) map.CleanForegrounds();
        map.collectionInst?.ClearUnions();
    }

    /// <summary>Unloads a map asset, and removes it under every path for which it was loaded.</summary>
    void UnloadMapInfo(MapInfo info)
    {
        for (var i = mapInfos.Count - 1; i >= 0; i--)
            if (ReferenceEquals(mapInfos.GetAt(i).Value, info)) mapInfos.RemoveAt(i);
        ResourcesMgr.Instance.Unload(info);
        info.Dispose();
    }

    /// <summary>Removes all maps when the world ends.</summary>
    void DisposeMaps()
    {
        foreach (var map in mapInstances.Values) RemoveFromWorld(map);
        foreach (var info in mapInfos.Values) info?.Dispose();
    }
}
