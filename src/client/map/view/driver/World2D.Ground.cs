using System.Runtime.InteropServices;
using Trelm.Foundation;

namespace Trelm.Map;

// Draws the ground, the ocean, the thumbnail (a picture of the whole map for high cameras) and the grid. All but the grid are large planes
// that follow the view.
public sealed partial class World2D
{
    /// <summary>
    /// Height of the planes for river banks and borders. They lie below the ground, but their render queues draw them on top of it.
    /// </summary>
    const float BelowGround = -2.1f;

    /// <summary>Factor by which the planes of the ocean, the river banks and the thumbnail are larger than the view.</summary>
    const float PlaneOversize = 1.2f;

    /// <summary>Opacity of the grid: 25 %, on a scale on which 255 is opaque.</summary>
    const float GridOpacity = 255f / 4f;

    /// <summary>Outer radius of a hexagon divided by its inner radius.</summary>
    const float RadiusRatio = 1.1547005f;

    /// <summary>The nodes in view when the height map was last drawn.</summary>
    Int2 lastRenderNodeMin, lastRenderNodeMax;
    float lastCameraPosY = float.NegativeInfinity;

    /// <summary>Current height of the ocean, which rises and falls with the waves.</summary>
    public float currentOceanHeight { get; private set; } = -2f;

    /// <summary>Moves the ocean up and down, and lets the shore dry after each wave.</summary>
    [Exposed]
    public void UpdateWave()
    {
        if (mapInst is not { mapInfo: var info }) return;
        // The sine runs from -1 to 1. Convert this to the range from oceanHeight to waveHeight.
        var wave = MathF.Sin(info.waveSpeed * Clock.GameTime);
        currentOceanHeight = info.oceanHeight + (info.waveHeight - info.oceanHeight) * (wave + 1f) / 2f;

        // A wave that rises above the wet part of the shore makes it wet up to there. Otherwise the shore dries from the top.
        var isWetAgain = wetHeight < currentOceanHeight;
        wetHeight = isWetAgain ? currentOceanHeight : wetHeight - wetSpeed * Clock.Delta;
        ShaderGlobals.SetFloat(MapShader.OceanHeight, currentOceanHeight);
        ShaderGlobals.SetFloat(MapShader.WetHeight, wetHeight);
        ShaderGlobals.SetColor(MapShader.WetColor, wetColor);
    }

    /// <summary>Passes the result of <see cref="ScaleByHeight"/> to all shaders when the height of the camera has changed.</summary>
    [Exposed]
    public void UpdateCameraBasedScale()
    {
        if (mainCamera == null) return;
        var height = mainCamera.Transform.Position.Y;
        if (height == lastCameraPosY) return;
        lastCameraPosY = height;
        ShaderGlobals.SetFloat(MapShader.CameraBasedScale, ScaleByHeight(height));
    }

    /// <summary>
    /// Returns a scale for lines and signs, so that they do not become too small when the camera rises. It is 1 on the ground and grows by
    /// 1 for every 1000 units of camera height.
    /// </summary>
    static float ScaleByHeight(float cameraHeight) => cameraHeight / 1000f + 1f;

    /// <summary>Shows or hides the grid, with all outlines in white.</summary>
    public void ShowCampaignGrid(bool show) => showGrid = onlyShowWhiteGrid = show;

    /// <summary>
    /// Draws the ground, the borders on it, the river banks and the ocean. If the view has moved, the height map that their shaders need is
    /// redrawn first.
    /// </summary>
    /// <param name="borderFade">Opacity of the borders.</param>
    void RenderTerrain(float borderFade)
    {
        if (!mainCamera!.Enabled || mapInst is not { mapInfo: var info }) return;
        var hasViewMoved = renderNodeMin != lastRenderNodeMin || renderNodeMax != lastRenderNodeMax;
        if (forceBakeHeight || hasViewMoved)
        {
            lastRenderNodeMin = renderNodeMin;
            lastRenderNodeMax = renderNodeMax;
            bakeHeightCommand.Excute();
            if (showTerrain) bakeDiffuseCommand.Excute();
        }

        var groundMaterial = info.GetTerrainMaterial(useBakedNormal);
        if (!groundMaterial.IsAlive()) return;
        if (showTerrain) Graphics.DrawMesh(terrainMesh!, OverView(scale: 1f, height: 0f), groundMaterial);

        if (borderFade >= FaintBorder) DrawBorders(borderFade);

        var bankMaterial = resources!.riverBankMaterial;
        if (showBank && bankMaterial.IsAlive()) Graphics.DrawMesh(terrainMesh!, OverView(PlaneOversize, BelowGround), bankMaterial);

        if (showOcean && OceanMaterial is { } oceanMaterial)
            Graphics.DrawMesh(terrainMesh!, OverView(PlaneOversize, currentOceanHeight), oceanMaterial);
    }

    /// <summary>Draws the textures with the borders of the territories over the ground.</summary>
    void DrawBorders(float borderFade)
    {
        var material = resources!.areaBorderPostMaterial;
        if (!material.IsAlive()) return;
        var block = bakeMaterialPropBlock;
        block.SetTexture(MapShader.MainTex, borderRT);
        block.SetTexture(MapShader.AlphaTex, BorderOpacity);
        block.SetFloat(MapShader.FadeOut, borderFade);
        block.SetVector(MapShader.ViewBounds, ViewWindow);

        // The plane lies below the ground, but its render queue lets it be drawn on top.
        Graphics.DrawMesh(terrainMesh!, OverView(scale: 1f, BelowGround), material, block: block);
    }

    /// <summary>Draws the thumbnail of the map with the borders on it, and the colours that show the prosperity of each region.</summary>
    /// <param name="min">Corner of the ground in view with the lowest coordinates.</param>
    /// <param name="max">Corner of the ground in view with the highest coordinates.</param>
    /// <param name="hasBorders">False to show no borders, because their textures hold an old picture.</param>
    void UpdateThumbnailView(Vector2 min, Vector2 max, bool hasBorders)
    {
        if (mapInst is not { mapInfo: var info } map) return;
        var block = bakeMaterialPropBlock;
        var mapWindow = Window(map.worldMin, map.worldMax);
        if (showThumbnailView && info.terrainThumbMat.IsAlive())
        {
            Texture? borderColors = hasBorders ? borderRT : Texture2D.Black;
            var borderOpacity = hasBorders ? BorderOpacity : Texture2D.Black;
            block.Clear();
            block.SetFloat(MapShader.CameraPositionY, mainCamera!.Transform.Position.Y);
            block.SetVector(MapShader.ViewBounds, mapWindow);
            block.SetFloat(MapShader.Alpha, thumbnailAlphaWeight);
            block.SetTexture(MapShader.BorderTex, borderColors);
            block.SetTexture(MapShader.BorderAlphaTex, borderOpacity);
            block.SetVector(MapShader.AreaBorderBounds, Window(min, max));
            DrawThumbnail(info.terrainThumbMat, block);
        }

        var prosperityMaterial = resources!.thumbnailProsperityLevelMat;
        if (showThumbnailProsperityLevel && prosperityMaterial.IsAlive() && info.prosperityLevelMap.IsAlive())
        {
            var levelColors = CollectionsMarshal.AsSpan(resources.ProsperityLevelColor);
            block.Clear();
            block.SetVector(MapShader.ViewBounds, mapWindow);
            block.SetTexture(MapShader.MainTex, info.prosperityLevelMap);
            prosperityMaterial.SetInt(MapShader.LevelCount, info.prosperityLevels);
            prosperityMaterial.SetVectors(MapShader.LevelColor, MemoryMarshal.Cast<Color, Vector4>(levelColors));
            DrawThumbnail(prosperityMaterial, block);
        }
    }

    /// <summary>Gives the roads on the thumbnail the same opacity as the thumbnail itself.</summary>
    void FadeThumbnailRoads()
    {
        if (resources!.thumbnailAreaPathMats is not [{ } road, { } rail, { } highway]) return;
        road.SetFloat(MapShader.Alpha, thumbnailAlphaWeight);
        rail.SetFloat(MapShader.Alpha, thumbnailAlphaWeight);
        highway.SetFloat(MapShader.Alpha, thumbnailAlphaWeight);
    }

    /// <summary>
    /// Draws an outline around each node in view: red for forests, black for nodes that units cannot cross, and white for all others.
    /// </summary>
    void DrawGrid(Vector2 min, Vector2 max)
    {
        if (!showGrid || mapInst is not { } map) return;
        var material = resources!.terrainOutline;
        if (!material.IsAlive()) return;
        bakeMaterialPropBlock.Clear();

        // Each outline is drawn on a square with twice the outer radius as its side. The height is calculated from the inner radius, with
        // the same result.
        var (innerRadius, outerRadius) = (HexWorld.radius.X, HexWorld.radius.Y);
        var squareSize = 2f * new Vector2(outerRadius, innerRadius * RadiusRatio);
        bakeMaterialPropBlock.SetVector(MapShader.MiscParam, new(0f, 0f, squareSize.X, squareSize.Y));
        var first = map.GetNodeCoord(min.X, min.Y);
        var last = map.GetNodeCoord(max.X, max.Y);
        var count = 0;
        for (var y = first.Y; y <= last.Y; y++)
            for (var x = first.X; x <= last.X; x++)
            {
                InstancingTransParams[count] = new(x, y, GridOpacity, 0f);
                InstancingTexParams[count] = onlyShowWhiteGrid ? Vector4.One : ColorOf(map.mapData.GetNode(x, y));
                count++;
                var isLastNode = y == last.Y && x == last.X;
                if (count == MAX_INSTANCING_COUNT || isLastNode) DrawBatch();
            }

        static Vector4 ColorOf(in MapNode node)
        {
            Vector4 black = new(0f, 0f, 0f, 1f), red = new(1f, 0f, 0f, 1f), white = Vector4.One;
            if (node.isObstructed) return black;
            return node.isForest ? red : white;
        }

        void DrawBatch()
        {
            bakeMaterialPropBlock.SetVectors(MapShader.TransParams, InstancingTransParams.AsSpan(0, count));
            bakeMaterialPropBlock.SetVectors(MapShader.Colors, InstancingTexParams.AsSpan(0, count));
            Graphics.DrawInstances(quadMesh!, IdentityMatrices.AsSpan(0, count), material, bakeMaterialPropBlock);
            count = 0;
        }
    }

    /// <summary>The ocean material of the map, or else the common one. Null when neither exists.</summary>
    Material? OceanMaterial
    {
        get
        {
            var mapMaterial = mapInst?.mapInfo.oceanMat;
            if (mapMaterial.IsAlive()) return mapMaterial;
            var commonMaterial = resources!.oceanMaterial;
            return commonMaterial.IsAlive() ? commonMaterial : null;
        }
    }

    /// <summary>Adapts the materials of the water when the player changes its quality.</summary>
    void OnWaterLevelChanged(FeatureLevel level)
    {
        if (mapInst is null) return;
        QualityCtrlMgr.UpdateMatByFeatureLevel(OceanMaterial, level);
        QualityCtrlMgr.UpdateMatByFeatureLevel(resources!.riverBankMaterial, level);
    }

    /// <summary>Adapts the material of the ground when the player changes its quality.</summary>
    void OnTerrainLevelChanged(FeatureLevel level) => QualityCtrlMgr.UpdateMatByFeatureLevel(mapInst?.mapInfo.terrainMat, level);

    /// <summary>Draws a plane just above the ground, to the layer of the thumbnail.</summary>
    void DrawThumbnail(Material material, PropertyBlock block) =>
        Graphics.DrawMesh(quadMesh!, OverView(PlaneOversize, height: 0.1f, thickness: 0.1f), material, thumbnailLayer, block: block);

    /// <summary>Returns the matrix that stretches a plane with a side of 1 over the ground in view.</summary>
    /// <param name="scale">Factor by which the plane is larger than the view.</param>
    /// <param name="height">Height of the plane in the world.</param>
    /// <param name="thickness">Vertical scale of the mesh, which makes no difference to a flat one.</param>
    Matrix OverView(float scale, float height, float thickness = 1f)
    {
        var center = (viewWorldMin + viewWorldMax) * 0.5f;
        var size = (viewWorldMax - viewWorldMin) * scale;
        return Matrix.Place(new(center.X, height, center.Y), Quaternion.Identity, new(size.X, thickness, size.Y));
    }
}
