namespace Trelm.Map;

// Determines which part of the world the camera sees, in how much detail, and with which curvature.
public sealed partial class World2D
{
    /// <summary>Index of the render layer for everything that has no layer of its own.</summary>
    internal const int DefaultLayer = 0;

    /// <summary>Change of the curvature that is too small to be seen. The shaders are not updated for such a change.</summary>
    const float CurvatureTolerance = 0.01f;

    /// <summary>
    /// Indices of the limits in each entry of <see cref="foregroundLODLevels"/>. When the camera is higher than the first limit, trees with
    /// a random value below the second one are hidden, and other decorations with a radius up to the third one.
    /// </summary>
    const int CameraHeight = 0, TreeRandomValue = 1, DecorationRadius = 2;

    static readonly Vector2[] viewCorners = [new(0f, 0f), new(1f, 0f), new(0f, 1f), new(1f, 1f)];

    /// <summary>The layers that the main camera draws, one bit for each.</summary>
    int cullingMask = Layers.All;

    /// <summary>
    /// The curvature that was last passed to the shaders. <see cref="curvedDistance"/> explains the distance and the offset.
    /// </summary>
    (bool Enabled, float Distance, float Offset) lastCurved;

    /// <summary>Index of the render layer for the thumbnail, a picture of the whole map that is shown when the camera is high.</summary>
    public static int thumbnailLayer;

    /// <summary>Index of the render layer for the global map.</summary>
    public static int globalMapLayer;

    /// <summary>Index of the render layer for labels and signs that are placed in the world.</summary>
    public static int ui3dLayer;

    /// <summary>Index of the render layer for effects on the ground.</summary>
    public static int groundFxLayer;

    /// <summary>Corner with the lowest x and z of the rectangle of ground that is in view.</summary>
    public Vector2 viewWorldMin { get; private set; }

    /// <summary>Corner with the highest x and z of the rectangle of ground that is in view.</summary>
    public Vector2 viewWorldMax { get; private set; }

    /// <summary>
    /// Box around the ground in view, extended to whole chunks. It reaches from the height of the ocean to the height of the land.
    /// </summary>
    public Bounds renderBounds { get; private set; }

    /// <summary>First column and row of the world's grid that are in view.</summary>
    public Int2 renderNodeMin { get; private set; }

    /// <summary>Last column and row of the world's grid that are in view.</summary>
    public Int2 renderNodeMax { get; private set; }

    /// <summary>Opacity of the thumbnail that covers the map, from 0 to 1.</summary>
    public float thumbnailAlphaWeight { get; private set; } = 1f;

    /// <summary>Current level of detail. Level 0 shows all decorations, and each higher level hides more of them.</summary>
    public int currentLODLevel { get; private set; }

    (float Min, float Max) ThumbnailHeights => enableCustomThumbHeight
        ? (customThumbHeightMin, customThumbHeightMax)
        : (thumbnailViewHeightMin, thumbnailViewHeightMax);

    /// <summary>The ground in view in the form that shaders expect: the minimum corner, and 1 divided by the size.</summary>
    Vector4 ViewWindow => Window(viewWorldMin, viewWorldMax);

    /// <summary>Returns true when the camera is so high that the thumbnail of the map is shown.</summary>
    public bool IsThumbView() => mainCamera != null && mainCamera.Transform.Position.Y > ThumbnailHeights.Min;

    /// <summary>Returns true when the camera shows the labels and signs that are placed in the world.</summary>
    public bool IsEnable3DUI() => (cullingMask & 1 << ui3dLayer) != 0;

    public void Enable3DUI(bool isEnable)
    {
        if (isEnable) cullingMask |= 1 << ui3dLayer;
        else cullingMask &= ~(1 << ui3dLayer);
    }

    /// <summary>Returns true when the camera is low enough for effects on the ground.</summary>
    public static bool IsEnableGroundFx() => CamLayerUtil.CurLayer < CamLayerUtil.Layer3;

    /// <summary>Calculates which part of the ground and which nodes are in view.</summary>
    /// <param name="height">Height of the camera.</param>
    public void UpdateViewInfo(float height)
    {
        CalculateViewRange(mainCamera!, height, out var min, out var max);
        viewWorldMin = min;
        viewWorldMax = max;
        CalculateViewInfo(min, max);
    }

    /// <summary>Calculates the rectangle of ground that a camera sees.</summary>
    /// <param name="height">Height of the camera above the ground. Callers pass the y coordinate of the camera's position.</param>
    public static void CalculateViewRange(Camera camera, float height, out Vector2 min, out Vector2 max)
    {
        min = new(float.PositiveInfinity);
        max = new(float.NegativeInfinity);
        var origin = camera.Transform.Position with { Y = height };
        foreach (var corner in viewCorners)
        {
            // The ray from the camera to any point that it shows in this corner of the picture. Only the direction of the ray matters, so
            // the distance of the point can be chosen freely.
            var ray = camera.ViewportToWorld(new(corner, (camera.Near + camera.Far) * 0.5f)) - origin;

            // Extend the ray by a factor so that it ends on the ground. A ray above the horizon never meets the ground.
            var factor = ray.Y < 0f ? -height / ray.Y : float.PositiveInfinity;
            var horizontalRay = new Vector2(ray.X, ray.Z);

            // Ground that is farther away than the camera draws does not count.
            var isTooFar = horizontalRay.Length() * factor > camera.Far;
            var offset = isTooFar ? horizontalRay.Normalised() * camera.Far : horizontalRay * factor;
            var groundPoint = new Vector2(origin.X, origin.Z) + offset;
            min = Vector2.Min(min, groundPoint);
            max = Vector2.Max(max, groundPoint);
        }
    }

    /// <summary>Returns the level of detail for a height of the camera.</summary>
    public int GetLODLevel(float height) => FindLevel(CameraHeight, height, isLimitIncluded: true);

    /// <summary>Returns the level of detail for the highest camera from which a tree is still shown.</summary>
    /// <param name="value">Fixed random value of the tree, from -1 to 1. Trees with a higher value stay visible longer.</param>
    public int GetTreeLODLevel(float value) => FindLevel(TreeRandomValue, value, isLimitIncluded: false);

    /// <summary>Returns the level of detail for the highest camera from which a decoration other than a tree is still shown.</summary>
    public int GetMountainLODLevel(float radius) => FindLevel(DecorationRadius, radius, isLimitIncluded: true);

    /// <summary>Converts a part of the ground to the form that shaders expect: the minimum corner, and 1 divided by the size.</summary>
    static Vector4 Window(Vector2 min, Vector2 max) => new(min, 1f / (max.X - min.X), 1f / (max.Y - min.Y));

    /// <summary>Returns the first level whose limit is above the value, or the number of levels if there is none.</summary>
    /// <param name="limitIndex">Index of the limit in each entry of <see cref="foregroundLODLevels"/>.</param>
    /// <param name="isLimitIncluded">True when a value equal to the limit belongs to the level, too.</param>
    int FindLevel(int limitIndex, float value, bool isLimitIncluded)
    {
        for (var level = 0; level < foregroundLODLevels.Count; level++)
        {
            var limit = foregroundLODLevels[level][limitIndex];
            var isBeyondLimit = isLimitIncluded ? value > limit : value >= limit;
            if (!isBeyondLimit) return level;
        }
        return foregroundLODLevels.Count;
    }

    /// <summary>
    /// Extends the ground in view to whole chunks. Sets <see cref="renderBounds"/> to the box around this ground, and
    /// <see cref="renderNodeMin"/> and <see cref="renderNodeMax"/> to the range of its nodes.
    /// </summary>
    void CalculateViewInfo(Vector2 min, Vector2 max)
    {
        if (mapInst is { } map)
        {
            // The view may reach beyond the map, so continue its chunks there (clamped: false). The position of a chunk is that of its
            // minimum corner (pivotToCenter: false).
            var firstChunk = map.GetChunkCoord(min.X, min.Y, clamped: false);
            var lastChunk = map.GetChunkCoord(max.X, max.Y, clamped: false);
            min = Vector2.Min(min, map.GetChunkPosition(firstChunk.X, firstChunk.Y, pivotToCenter: false));
            max = Vector2.Max(max, map.GetChunkPosition(lastChunk.X + 1, lastChunk.Y + 1, pivotToCenter: false));
        }
        renderBounds = Bounds.FromCorners(new(min.X, GetOceanHeight(), min.Y), new(max.X, GetLandHeight(), max.Y));
        // Every second row is shifted by half a node, so the hexagons of the next column or row may also extend into the view.
        renderNodeMin = Clamp(GetNodeCoord(min.X, min.Y) - Int2.One);
        renderNodeMax = Clamp(GetNodeCoord(max.X, max.Y) + Int2.One);
        ShaderGlobals.SetVector(MapShader.BoundsMin, new(renderBounds.Min, 0f));
        ShaderGlobals.SetVector(MapShader.BoundsSizeInv, new(Vector3.One / renderBounds.Size, 0f));

        static Int2 Clamp(Int2 node) => Int2.Min(Int2.Max(node, Int2.Zero), HexWorld.mapRange);
    }

    void UpdateLODLevel(float height) => currentLODLevel = App.IsPlaying ? GetLODLevel(height) : 0;

    /// <summary>Selects the layers that the main camera draws.</summary>
    /// <param name="isThumbnail">True when the thumbnail is visible.</param>
    /// <param name="isMapHidden">True when the thumbnail covers the map completely, so that most other layers need not be drawn.</param>
    void UpdateCullingMask(bool isThumbnail, bool isMapHidden)
    {
        var mask = isMapHidden ? 0 : cullingMask;
        SetLayer(thumbnailLayer, isThumbnail);
        SetLayer(ui3dLayer, IsEnable3DUI());
        SetLayer(groundFxLayer, IsEnableGroundFx());
        mainCamera!.CullingMask = mask;

        void SetLayer(int layer, bool isVisible)
        {
            var bit = 1 << layer;
            mask = isVisible ? mask | bit : mask & ~bit;
        }
    }

    /// <summary>Passes the curvature of the world to the shaders, unless it has hardly changed.</summary>
    /// <param name="distance">Distance at which a point is moved down by the offset (see <see cref="curvedDistance"/>).</param>
    /// <param name="horizontalScale">See <see cref="horizontalCurvedScale"/>. All maps but the global map pass 0.</param>
    void UpdateCurvedParam(float distance, float offset, float horizontalScale)
    {
        // The horizontal scale is not compared. The current shaders do not use it.
        var isUnchanged = lastCurved.Enabled == curvedRenderingEnabled
            && MathF.Abs(distance - lastCurved.Distance) <= CurvatureTolerance
            && MathF.Abs(offset - lastCurved.Offset) <= CurvatureTolerance;
        if (isUnchanged) return;
        lastCurved = (curvedRenderingEnabled, distance, offset);
        Vector4 curvature = curvedRenderingEnabled ? new(offset / distance / distance, horizontalScale, 0f, 0f) : default;
        ShaderGlobals.SetVector(MapShader.CurvedParam, curvature);
    }

    /// <summary>Finds the villages in view, draws their roads, and renders the borders of the territories.</summary>
    void UpdateArea(Vector2 min, Vector2 max, bool isThumbnail, bool hasBorders)
    {
        var map = mapInst!;
        // UpdateArea finds villages by their centre. The margin of three chunks also finds villages with a centre outside the view, but
        // with land inside the view.
        var margin = nodesPerChunk * 3;
        map.UpdateArea(visibleAreas, map.GetNodeCoord(min.X, min.Y) - margin, map.GetNodeCoord(max.X, max.Y) + margin);

        var isCameraOn = mainCamera!.Enabled;
        var cameraHeight = mainCamera.Transform.Position.Y;
        DrawAreaPath(isThumbnail, isCameraOn, cameraHeight);
        if (hasBorders) PreRenderAreaBorder(isCameraOn, cameraHeight);
    }
}
