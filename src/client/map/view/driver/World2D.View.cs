using Trelm.Foundation;

namespace Trelm.Map;

// What the camera sees, how much of it, and how the world bends there.
public sealed partial class World2D
{
    int cullingMask = Layers.All;

    /// <summary>Layers that are shown by the camera's height.</summary>
    public static int thumbnailLayer, globalMapLayer, ui3dLayer, groundFxLayer;

    /// <summary>The ground in view.</summary>
    public Vector2 viewWorldMin { get; private set; }

    /// <inheritdoc cref="viewWorldMin"/>
    public Vector2 viewWorldMax { get; private set; }

    /// <summary>The ground in view in whole chunks, from the ocean up to the land.</summary>
    public Bounds renderBounds { get; private set; }

    /// <summary>The nodes of the world in view.</summary>
    public Int2 renderNodeMin { get; private set; }

    /// <inheritdoc cref="renderNodeMin"/>
    public Int2 renderNodeMax { get; private set; }

    /// <summary>How much of the thumbnail covers the map, from 0 to 1.</summary>
    public float thumbnailAlphaWeight { get; private set; } = 1f;

    /// <summary>0 shows all decorations.</summary>
    public int currentLODLevel { get; private set; }

    (float Min, float Max) ThumbnailHeights => enableCustomThumbHeight ? (customThumbHeightMin, customThumbHeightMax) : (thumbnailViewHeightMin, thumbnailViewHeightMax);

    public bool IsThumbView() => mainCamera != null && mainCamera.Transform.Position.Y > ThumbnailHeights.Min;

    /// <summary>Whether the camera shows the signs that stand in the world.</summary>
    public bool IsEnable3DUI() => (cullingMask & LayerDataMgr.layer3DUI) != 0;

    public void Enable3DUI(bool isEnable)
    {
        if (isEnable) cullingMask |= LayerDataMgr.layer3DUI;
        else cullingMask &= ~LayerDataMgr.layer3DUI;
    }

    public static bool IsEnableGroundFx() => CamLayerUtil.CurLayer < CamLayerUtil.Layer3;

    public void UpdateViewInfo(float height) { }

    /// <summary>The first level that holds at a camera height.</summary>
    public int GetLODLevel(float height) => foregroundLODLevels.Count;

    /// <summary>The first level that leaves a tree out.</summary>
    /// <param name="value">The tree's own, from 0 to 1.</param>
    public int GetTreeLODLevel(float value) => foregroundLODLevels.Count;

    /// <summary>The first level that has room for a decoration.</summary>
    public int GetMountainLODLevel(float radius) => foregroundLODLevels.Count;

    void UpdateLODLevel(float height) => currentLODLevel = App.IsPlaying ? GetLODLevel(height) : 0;
    void UpdateCullingMask(bool isThumbnail, bool isHidden) { }
    void UpdateCurvedParam(float distance, float offset, float horizontalScale) { }

    /// <summary>Finds the villages in view; draws their roads and prepares their borders.</summary>
    void UpdateArea(Vector2 min, Vector2 max, bool isThumbnail, bool isFaded) { }
}
