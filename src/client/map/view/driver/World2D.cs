using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Map;

/// <summary>
/// Runs the world map. In each frame, this component determines what the camera sees, loads this part of the map and draws it.
/// </summary>
public sealed partial class World2D : Component
{
    /// <summary>Number of the camera mode in which the scripts show the global map.</summary>
    const int GlobalMapMode = 3;

    /// <summary>Seconds after which an unused texture is removed from its pool.</summary>
    const float TextureIdleTime = 3f;

    /// <summary>Opacity below which borders are not drawn.</summary>
    const float FaintBorder = 0.03f;

    /// <summary>Initial size of the pool of chunks.</summary>
    const int ChunkPoolSize = 64;

    /// <summary>Initial size of the pool of controllers for decorations.</summary>
    const int DecorationPoolSize = 256;

    /// <summary>The running world map, or null when there is none.</summary>
    public static World2D? Instance { get; private set; }

    /// <summary>Called when the world starts, to begin the measurement of the frame rate. The measurement ends with the world.</summary>
    public static Action? StartMeasuring { get; set; }

    /// <summary>Called with the camera that shows the map, for other renderers that need the same camera.</summary>
    public static Action<Camera>? CameraFound { get; set; }

    /// <summary>
    /// Raised when the world has started, and when a map was loaded or unloaded. All handlers are removed when the scripts end.
    /// </summary>
    [Exposed] public static event Action? OnWorldLoaded, OnMapLoaded, OnMapUnloaded;

    /// <summary>Connects the world map to the engine, and resets all static settings now and after each run of the game.</summary>
    static World2D()
    {
        TransformUtil.WorldBend = static () => Instance is { } world ? (world.curvedDistance, world.curvedOffset) : null;
        LuaMgr.Closed += static () => OnWorldLoaded = OnMapLoaded = OnMapUnloaded = null;
        Reset();
        App.RunEnded += Reset;
    }

    public Camera? mainCamera { get; private set; }

    /// <summary>Seconds of game time that have passed while a map was shown.</summary>
    public float currentTime { get; private set; }

    /// <summary>
    /// Updates the height of the ocean, hides the trenches when their time is over, and passes the scale of lines and signs to the shaders.
    /// This scale grows with the height of the camera. Scripts can call this method, too.
    /// </summary>
    [Exposed]
    public void Update()
    {
        UpdateWave();
        UpdateTrenchLines();
        UpdateCameraBasedScale();
    }

    protected override void OnCreated() => Instance = this;

    /// <summary>Sets up the world, and follows the quality settings for water and ground.</summary>
    protected override void OnStarted()
    {
        Instance = this;
        Init();
        if (!App.IsPlaying) return;
        // Measure the frame rate until the world is destroyed.
        StartMeasuring?.Invoke();
        QualityCtrlMgr.Instance.RegistChangeEvent(FeatureType.Water, OnWaterLevelChanged);
        QualityCtrlMgr.Instance.RegistChangeEvent(FeatureType.Terrain, OnTerrainLevelChanged);
    }

    protected override void OnFrame() => Update();

    /// <summary>
    /// Loads and draws what the camera sees. The order of the steps matters: drawing needs the parts of the map that were loaded before,
    /// and both need the current view.
    /// </summary>
    protected override void OnLateFrame()
    {
        // Loading the first map already makes a frame long, so the map is first drawn in the next frame.
        if (framesUntilFirstDraw > 0) framesUntilFirstDraw--;
        if (framesUntilFirstDraw > 0 || mainCamera == null || mapInst is null) return;
        currentTime += Clock.Delta;
        var height = mainCamera.Transform.Position.Y;
        UpdateViewInfo(height);

        var (thumbnailMinHeight, thumbnailMaxHeight) = ThumbnailHeights;
        var isThumbnail = height > thumbnailMinHeight;
        thumbnailAlphaWeight = Maths.Clamp01((height - thumbnailMinHeight) / (thumbnailMaxHeight - thumbnailMinHeight));
        UpdateCullingMask(isThumbnail, isMapHidden: height >= thumbnailMaxHeight);

        // Where borders are not allowed, they are not rendered either, and their textures keep an old picture. A fade of 0 hides it.
        var areBordersAllowed = showAreaBorder && height < thumbnailAreaBorderHeight && mapInst.collectionInst is not null;
        var borderFade = areBordersAllowed ? borderFadeCurve.Evaluate(height) : 0f;
        var hasBorders = borderFade > FaintBorder;

        if (height < thumbnailMaxHeight)
        {
            UpdateCurvedParam(curvedDistance, curvedOffset, horizontalScale: 0f);
            UpdateLODLevel(height);
            mapInst.Update(viewWorldMin, viewWorldMax, Clock.Delta, forceClearTile: false);
            RenderTerrain(borderFade);
        }
        if (isThumbnail)
        {
            UpdateThumbnailView(viewWorldMin, viewWorldMax, hasBorders);
            // The thumbnail is flat. The shaders use the last value of a frame, so this also flattens a map that is still visible below the
            // thumbnail.
            UpdateCurvedParam(curvedDistance, offset: 0f, horizontalScale: 0f);
            FadeThumbnailRoads();
        }
        UpdateArea(viewWorldMin, viewWorldMax, isThumbnail, hasBorders);
        DrawGrid(viewWorldMin, viewWorldMax);
        if (updateFog) FogOfWarManager.Existing?.UpdateFog(viewWorldMin, viewWorldMax);
        Texture2DPool.Instance.Update(Clock.Delta, TextureIdleTime);
        RenderTexturePool.Instance.Update(Clock.Delta, TextureIdleTime);
        if (App.IsPlaying) DrawLines(isThumbnail);
    }

    /// <summary>Removes all maps and shared resources, and restores the main camera.</summary>
    protected override void OnDestroyed()
    {
        if (App.IsPlaying)
        {
            PerformanceTracker.Instance?.Deinit();

            // Remove the listeners that OnStarted() has set.
            QualityCtrlMgr.Instance.RegistChangeEvent(FeatureType.Water, listener: null);
            QualityCtrlMgr.Instance.RegistChangeEvent(FeatureType.Terrain, listener: null);
        }
        DisposeMaps();
        if (mainCamera != null)
        {
            mainCamera.CullingMask = cullingMask;
            mainCamera.Object.SetActive(true);
        }
        ForegroundCtrl.DestroyPool();
        chunkPools.Dispose();
        bakeDiffuseCommand.Dispose();
        bakeHeightCommand.Dispose();
        DeinitBorderRender();
        foreach (var mesh in new[] { quadMesh, terrainMesh, hexagonMesh }) DestroyNow(mesh);
        RenderTexturePool.Instance.DestroyAll();
        Texture2DPool.Instance.DestroyAll();
        if (Instance == this) Instance = null;
    }

    /// <summary>Creates the resources of the world, finds the camera, and loads the first map if the scene names one.</summary>
    void Init()
    {
        InitResource();
        // The engine and the map each have their own source of random numbers.
        RandomSource.Seed((int)randomSeed);
        MathUtils.Random.InitSeed(randomSeed);
        ForegroundCtrl.InitPool(DecorationPoolSize);
        chunkPools.Init(ChunkPoolSize);

        // Reading this property creates the shared pool of nodes now. Otherwise this would slow down the first frame of the first map.
        _ = SectorManagerRuntime.CommonNodes;

        mainCamera = Camera.Main;
        if (mainCamera != null)
        {
            cullingMask = mainCamera.CullingMask;
            if (App.IsPlaying)
            {
                CameraFound?.Invoke(mainCamera);
                DynamicResolutionCtrl.Instance.SetRenderCamera(mainCamera);
            }
        }
        thumbnailLayer = Layers.IndexOf("Map");
        globalMapLayer = Layers.IndexOf("WorldMap");
        ui3dLayer = Layers.IndexOf("3DUI");
        groundFxLayer = Layers.IndexOf("GroundFx");
        if (mapInfo != null)
        {
            InitHexgonMap(mapInfo.nodePerMap.X, mapInfo.nodePerMap.Y, gridInnerRadius);
            LoadMap(id: 0, mapInfo.mapAssetPath!, pivotX: 0, pivotY: 0, loadType: SceneMap);
        }
        bakeDiffuseCommand.Init(this);
        bakeHeightCommand.Init(this);
        OnWorldLoaded?.Invoke();
    }

    /// <summary>Creates the shared meshes, and prepares the materials and textures of the borders.</summary>
    void InitResource()
    {
        const MiscUtil.VertexLayout PositionAndTexcoord = MiscUtil.VertexLayout.Position | MiscUtil.VertexLayout.Texcoord;
        quadMesh = MiscUtil.CreatePlane(
            width: 1f, height: 1f, pivotW: 0f, pivotH: 0f, sub: 1, MiscUtil.PlaneType.XZ, PositionAndTexcoord);
        quadMesh.Name = "[World-QuadMesh]";
        // Shaders bend this plane with the curvature of the world, so divide it into 16 x 16 parts.
        terrainMesh = MiscUtil.CreatePlane(
            width: 1f, height: 1f, pivotW: 0f, pivotH: 0f, sub: 16, MiscUtil.PlaneType.XZ, MiscUtil.VertexLayout.All);
        terrainMesh.Name = "[World-TerrainMesh]";
        // Sqrt3h is the inner radius of a hexagon divided by its outer radius.
        hexagonMesh = MiscUtil.CreateHexMesh(outerRadius: gridInnerRadius / Hexagon.Sqrt3h);
        hexagonMesh.Name = "[HexagonMesh]";
        if (resources == null) resources = Object.GetOrAdd<WorldResources>();
        CopyAreaBorderMaterialProps();
        InitBorderRender(SeparateTextures, downScale: 1);
    }

    /// <summary>
    /// Draws the lines between cities if the global map is shown, and the trenches otherwise. The global map also has a curvature of its
    /// own, which this method passes to the shaders.
    /// </summary>
    /// <param name="isThumbnail">
    /// True when the camera is so high that it shows the thumbnail, a picture of the whole map. The trenches are then drawn to its layer.
    /// </param>
    void DrawLines(bool isThumbnail)
    {
        // Only the scripts know which map the player looks at.
        var checkCameraMode = LuaMgr.Running?.LuaFuncCheckCameraMode;
        var isGlobalMap = checkCameraMode is not null && LuaFunctionCallUtil.Invoke<bool>(checkCameraMode, GlobalMapMode);
        if (!isGlobalMap)
        {
            DrawTrenchLines(isThumbnail ? thumbnailLayer : DefaultLayer);
            return;
        }
        RefreshGlobalMapCamera();
        var cameraHeight = globalMapCamera == null ? 0f : globalMapCamera.Transform.Position.Y;
        UpdateCurvedParam(curvedDistance, globalMapCurve.Evaluate(cameraHeight), horizontalCurvedScale);
        UpdateGlobalMapCityLines(isGlobalMap: true);
    }
}
