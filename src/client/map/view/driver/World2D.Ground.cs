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
    const float Beyond = 1.2f;

    /// <summary>Opacity of the grid, on a scale where 255 is opaque.</summary>
    const float GridTile = 63.75f;

    Int2 lastRenderNodeMin, lastRenderNodeMax;
    float lastCameraPosY = float.NegativeInfinity;

    /// <summary>Current height of the ocean, which rises and falls with the waves.</summary>
    public float currentOceanHeight { get; private set; } = -2f;

    /// <summary>Moves the ocean up and down, and lets the shore dry after each wave.</summary>
    [Exposed]
    public void UpdateWave()
    {
        if (mapInst is not { mapInfo: var info }) return;
        currentOceanHeight = info.oceanHeight + (info.waveHeight - info.oceanHeight) * (MathF.Sin(info.waveSpeed * Clock.GameTime) + 1f) / 2f;
        wetHeight = wetHeight < currentOceanHeight ? currentOceanHeight : wetHeight - wetSpeed * Clock.Delta;
        ShaderGlobals.SetFloat(MapShader.OceanHeight, currentOceanHeight);
        ShaderGlobals.SetFloat(MapShader.WetHeight, wetHeight);
        ShaderGlobals.SetColor(MapShader.WetColor, wetColor);
    }

    [Exposed]
    public void UpdateCameraBasedScale()
    {
        if (mainCamera == null || mainCamera.Transform.Position.Y is var height && height == lastCameraPosY) return;
        lastCameraPosY = height;
        ShaderGlobals.SetFloat(MapShader.CameraBasedScale, height / 1000f + 1f);
    }

    public void ShowCampaignGrid(bool show) => showGrid = onlyShowWhiteGrid = show;

    void RenderTerrain(float borderFade)
    {
        if (!mainCamera!.Enabled || mapInst is not { mapInfo: var info }) return;
        if (forceBakeHeight || (renderNodeMin, renderNodeMax) != (lastRenderNodeMin, lastRenderNodeMax))
        {
            (lastRenderNodeMin, lastRenderNodeMax) = (renderNodeMin, renderNodeMax);
            bakeHeightCommand.Excute();
            if (showTerrain) bakeDiffuseCommand.Excute();
        }
        if (info.GetTerrainMaterial(useBakedNormal) is not { } ground || !ground.IsAlive()) return;
        if (showTerrain) Graphics.DrawMesh(terrainMesh!, OverView(1f, 0f), ground);
        if (borderFade >= FaintBorder && resources!.areaBorderPostMaterial is { } borders && borders.IsAlive())
        {
            bakeMaterialPropBlock.SetTexture(MapShader.MainTex, borderRT);
            bakeMaterialPropBlock.SetTexture(MapShader.AlphaTex, borderRenderLevel == 1 ? borderRTAlpha : Texture2D.White);
            bakeMaterialPropBlock.SetFloat(MapShader.FadeOut, borderFade);
            bakeMaterialPropBlock.SetVector(MapShader.ViewBounds, ViewWindow);
            Graphics.DrawMesh(terrainMesh!, OverView(1f, BelowGround), borders, block: bakeMaterialPropBlock);
        }
        if (showBank && resources!.riverBankMaterial is { } banks && banks.IsAlive()) Graphics.DrawMesh(terrainMesh!, OverView(Beyond, BelowGround), banks);
        if (showOcean && OceanMaterial is { } ocean) Graphics.DrawMesh(terrainMesh!, OverView(Beyond, currentOceanHeight), ocean);
    }

    void UpdateThumbnailView(Vector2 min, Vector2 max, bool hasBorders)
    {
        if (mapInst is not { mapInfo: var info } map) return;
        var (block, bounds) = (bakeMaterialPropBlock, Window(map.worldMin, map.worldMax));
        if (showThumbnailView && info.terrainThumbMat.IsAlive())
        {
            block.Clear();
            block.SetFloat(MapShader.CameraPositionY, mainCamera!.Transform.Position.Y);
            block.SetVector(MapShader.ViewBounds, bounds);
            block.SetFloat(MapShader.Alpha, thumbnailAlphaWeight);
            block.SetTexture(MapShader.BorderTex, hasBorders ? borderRT : Texture2D.Black);
            block.SetTexture(MapShader.BorderAlphaTex, !hasBorders ? Texture2D.Black : borderRenderLevel == 1 ? borderRTAlpha : Texture2D.White);
            block.SetVector(MapShader.AreaBorderBounds, Window(min, max));
            DrawThumbnail(info.terrainThumbMat, block);
        }
        if (showThumbnailProsperityLevel && resources!.thumbnailProsperityLevelMat is { } levels && levels.IsAlive() && info.prosperityLevelMap.IsAlive())
        {
            block.Clear();
            block.SetVector(MapShader.ViewBounds, bounds);
            block.SetTexture(MapShader.MainTex, info.prosperityLevelMap);
            levels.SetInt(MapShader.LevelCount, info.prosperityLevels);
            levels.SetVectors(MapShader.LevelColor, MemoryMarshal.Cast<Color, Vector4>(CollectionsMarshal.AsSpan(resources.ProsperityLevelColor)));
            DrawThumbnail(levels, block);
        }
    }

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
        if (!showGrid || mapInst is not { } map || resources!.terrainOutline is not { } material || !material.IsAlive()) return;
        bakeMaterialPropBlock.Clear();
        bakeMaterialPropBlock.SetVector(MapShader.MiscParam, new(0f, 0f, 2f * HexWorld.radius.Y, 2f * HexWorld.radius.X * 1.1547005f));
        Int2 first = map.GetNodeCoord(min.X, min.Y), last = map.GetNodeCoord(max.X, max.Y);
        var count = 0;
        for (var y = first.Y; y <= last.Y; y++)
            for (var x = first.X; x <= last.X; x++)
            {
                InstancingTransParams[count] = new(x, y, GridTile, 0f);
                InstancingTexParams[count++] = onlyShowWhiteGrid ? Vector4.One : ColorOf(map.mapData.GetNode(x, y));
                if (count == MAX_INSTANCING_COUNT || y == last.Y && x == last.X) Flush();
            }

        static Vector4 ColorOf(in MapNode node) => node.isObstructed ? new(0f, 0f, 0f, 1f) : node.isForest ? new(1f, 0f, 0f, 1f) : Vector4.One;

        void Flush()
        {
            bakeMaterialPropBlock.SetVectors(MapShader.TransParams, InstancingTransParams.AsSpan(0, count));
            bakeMaterialPropBlock.SetVectors(MapShader.Colors, InstancingTexParams.AsSpan(0, count));
            Graphics.DrawInstances(quadMesh!, IdentityMatrices.AsSpan(0, count), material, bakeMaterialPropBlock);
            count = 0;
        }
    }

    Material? OceanMaterial => mapInst?.mapInfo.oceanMat is { } own && own.IsAlive() ? own : resources!.oceanMaterial is { } common && common.IsAlive() ? common : null;

    void OnWaterLevelChanged(FeatureLevel level)
    {
        if (mapInst is null) return;
        QualityCtrlMgr.UpdateMatByFeatureLevel(OceanMaterial, level);
        QualityCtrlMgr.UpdateMatByFeatureLevel(resources!.riverBankMaterial, level);
    }

    void OnTerrainLevelChanged(FeatureLevel level) => QualityCtrlMgr.UpdateMatByFeatureLevel(mapInst?.mapInfo.terrainMat, level);

    void DrawThumbnail(Material material, PropertyBlock block) => Graphics.DrawMesh(quadMesh!, OverView(Beyond, 0.1f, 0.1f), material, thumbnailLayer, block: block);

    /// <summary>Returns the matrix that stretches a plane with a side of 1 over the view.</summary>
    Matrix OverView(float scale, float height, float thickness = 1f)
    {
        Vector2 center = (viewWorldMin + viewWorldMax) * 0.5f, size = (viewWorldMax - viewWorldMin) * scale;
        return Matrix.Place(new(center.X, height, center.Y), Quaternion.Identity, new(size.X, thickness, size.Y));
    }
}
