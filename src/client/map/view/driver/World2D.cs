using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Map;

/// <summary>The driver of the world map: each frame it finds what the camera sees, brings it in and draws it.</summary>
public sealed partial class World2D : Component
{
    /// <summary>The scripts' number of the mode that they are asked for: the global map.</summary>
    const int GlobalMapMode = 3;

    /// <summary>Seconds that a pooled texture may lie idle.</summary>
    const float TextureIdleTime = 3f;

    /// <summary>Borders fainter than this are not drawn.</summary>
    const float FaintBorder = 0.03f;

    /// <summary>The running driver; null before it exists and after it is gone.</summary>
    public static World2D? Instance { get; private set; }

    /// <summary>The parameterless news of a world that has started, and of maps that come and go.</summary>
    [Exposed] public static event Action? OnWorldLoaded, OnMapLoaded, OnMapUnloaded;

    public Camera? mainCamera { get; private set; }

    /// <summary>Game time since the start, counted while a map is shown.</summary>
    public float currentTime { get; private set; }

    /// <summary>Heights, shore and trenches, which go on while the scripts want it.</summary>
    [Exposed]
    public void Update()
    {
        UpdateWave();
        UpdateTrenchLines();
        UpdateCameraBasedScale();
    }

    protected override void OnCreated() => Instance = this;
    protected override void OnStarted() => OnWorldLoaded?.Invoke();
    protected override void OnFrame() => Update();

    /// <summary>Everything in a frame happens in this order: what is drawn relies on what was brought in before, and all on the view.</summary>
    protected override void OnLateFrame()
    {
        if (mainCamera == null || mapInst is null) return;
        currentTime += Clock.Delta;
        var height = mainCamera.Transform.Position.Y;
        UpdateViewInfo(height);
        var (min, max) = ThumbnailHeights;
        var isThumbnail = height > min;
        thumbnailAlphaWeight = Maths.Clamp01((height - min) / (max - min));
        UpdateCullingMask(isThumbnail, isHidden: height >= max);
        var borderFade = borderFadeCurve.Evaluate(height);
        if (height < max)
        {
            UpdateCurvedParam(curvedDistance, curvedOffset, 0f);
            UpdateLODLevel(height);
            mapInst.Update(viewWorldMin, viewWorldMax, Clock.Delta, forceClearTile: false);
            RenderTerrain(borderFade);
        }
        if (isThumbnail)
        {
            UpdateThumbnailView(viewWorldMin, viewWorldMax);
            UpdateCurvedParam(curvedDistance, 0f, 0f);
            FadeThumbnailRoads();
        }
        UpdateArea(viewWorldMin, viewWorldMax, isThumbnail, isFaded: borderFade <= FaintBorder);
        DrawGrid(viewWorldMin, viewWorldMax);
        if (updateFog) FogOfWarManager.Existing?.UpdateFog(viewWorldMin, viewWorldMax);
        Texture2DPool.Instance.Update(Clock.Delta, TextureIdleTime);
        RenderTexturePool.Instance.Update(Clock.Delta, TextureIdleTime);
        if (App.IsPlaying) DrawLines(isThumbnail);
    }

    protected override void OnDestroyed()
    {
        if (Instance == this) Instance = null;
    }

    /// <summary>The global map has lines between cities, the others have trenches.</summary>
    void DrawLines(bool isThumbnail)
    {
        if (LuaMgr.Running?.LuaFuncCheckCameraMode is { } isInMode && LuaFunctionCallUtil.Invoke<bool>(isInMode, GlobalMapMode))
        {
            RefreshGlobalMapCamera();
            UpdateCurvedParam(curvedDistance, globalMapCurve.Evaluate(globalMapCamera == null ? 0f : globalMapCamera.Transform.Position.Y), horizontalCurvedScale);
            UpdateGlobalMapCityLines(true);
        }
        else DrawTrenchLines(isThumbnail ? thumbnailLayer : 0);
    }
}
