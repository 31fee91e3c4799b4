using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// Draws the fog of war: clouds over all ground that the player has not uncovered yet. Textures called masks hold the shape of the fog.
/// When ground is uncovered, the fog fades from one mask to the next.
/// </summary>
public sealed partial class FogOfWarManager : MonoSingletonT<FogOfWarManager>
{
    /// <summary>Width and height of a mask in pixels.</summary>
    const int MaskSize = 1024;

    /// <summary>Width and height in pixels of the copy that <see cref="CopyCurrentFogTexture"/> makes of a part of the mask.</summary>
    const int EffectSize = 64;

    /// <summary>Number of lights that the scripts can set. A light is a bright spot in the clouds that marks a place in the fog.</summary>
    const int HighlightCount = 4;

    /// <summary>Factor by which the plane of the clouds is larger than the view.</summary>
    const float CloudOversize = 1.2f;

    /// <summary>Height above the ground of the plane on which the clouds are drawn.</summary>
    const float PlaneHeight = 0.1f;

    /// <summary>Vertical scale of the plane on which the clouds are drawn. The plane is flat, so this does not change its shape.</summary>
    const float PlaneThickness = 0.1f;

    /// <summary>Height of the clouds when there is no camera.</summary>
    const float DefaultCloudHeight = 10f;

    /// <summary>Outer radius of a hexagon divided by its inner radius.</summary>
    const float RadiusRatio = 1.1547005f;

    /// <summary>
    /// Width of an additional margin that <see cref="CopyCurrentFogTexture"/> copies: three pixels, as a fraction of the mask.
    /// </summary>
    const float EffectMargin = 3f / MaskSize;

    /// <summary>
    /// How many times the part that <see cref="CopyCurrentFogTexture"/> copies fits into the mask, both horizontally and vertically.
    /// </summary>
    const float PartsPerMask = 16f;

    /// <summary>True while the fog is updated and drawn. Scripts can turn this off.</summary>
    public bool visible = true;

    /// <summary>Size in world units of the shape that uncovers a single node.</summary>
    public float fowObjectSize = 18f;

    /// <summary>Size in world units of the shape that uncovers a block of nodes.</summary>
    public float fowObjectBlockSize = 130f;

    /// <summary>Speed of the cross-fade. A value of 1 completes the fade in one second.</summary>
    public float percentagePerSec = 1f;

    /// <summary>Width and height in nodes of the margin around the map that the masks also cover.</summary>
    public Int2 fowBorderSize = new(5, 5);

    /// <summary>Height of the clouds by the height of the camera.</summary>
    public Curve cloudHeightOverCameraHeight = new();

    /// <summary>Width in world units of the strip along the edge of the masks that clouds cover when the map itself has no fog.</summary>
    public Vector2 fullyVisibleBorder = new(50f, 50f);

    /// <summary>Material that uncovers single nodes and blocks in a mask.</summary>
    public Material? fowMat;

    /// <summary>Material that uncovers the whole map in a mask.</summary>
    public Material? fullyVisibleFowMat;

    /// <summary>Material that copies a mask to another one.</summary>
    public Material? fowCopyMat;

    /// <summary>Material that draws the clouds. Its detail follows the quality setting.</summary>
    public Material? fowCombineMat;

    /// <summary>Material that draws the lights in the clouds.</summary>
    public Material? fowHightlightMat;

    /// <summary>Colours of the lights in the fog, which the scripts set.</summary>
    [NonSerialized] public readonly Vector4[] _HighlightColor = [.. Enumerable.Repeat(Vector4.One, HighlightCount)];

    /// <summary>
    /// The ground that each light in the fog covers, as minimum x, maximum x, minimum z and maximum z. An unused light covers no ground.
    /// </summary>
    [NonSerialized] public readonly Vector4[] _HighlightRange = new Vector4[HighlightCount];

    /// <summary>Requests that the next update of the masks takes effect at once, without a cross-fade.</summary>
    [NonSerialized] public bool refreshImmediately;

    /// <summary>True while the fog is drawn. Developers can turn this off.</summary>
    [NonSerialized] public bool render = true;

    readonly PropertyBlock fowProp = new(), fowHighlightProp = new(), fowBlendProp = new();
    readonly CommandBuffer fowCB = new() { Name = "[FogOfWar-CB]" }, fowFxCB = new() { Name = "[FogOfWarFx-CB]" };

    /// <summary>A square with a side of 1, with which everything is drawn.</summary>
    Mesh fowMesh = null!;

    /// <summary>First and last node in view, in the grid of the world.</summary>
    Int2 viewMin, viewMax;

    /// <summary>Corners of the ground in view.</summary>
    Vector2 viewWMin, viewWMax;

    /// <summary>Part of the world that the masks cover: the minimum corner, and 1 divided by the size.</summary>
    Vector4 fogBounds;

    /// <summary>True when the mask of a map without fog was drawn. This mask does not change, so it is drawn only once.</summary>
    bool fullyVisibleRendered;

    /// <summary>Updates and draws the fog. This is called once per frame, with the corners of the ground in view.</summary>
    public void UpdateFog(Vector2 min, Vector2 max)
    {
        // Two switches hide the fog: "visible" is set by scripts, and "render" by developers.
        if (!visible || World2D.Instance is not { } world) return;
        viewWMin = min;
        viewWMax = max;
        viewMin = world.GetNodeCoord(min.X, min.Y);
        viewMax = world.GetNodeCoord(max.X, max.Y);
        fowCB.Clear();
        if (!render || !IsFogValid()) return;
        if (world.mapInst is not { } map || fowMat is not { } shapeMaterial) return;

        // Uncovered ground is drawn into the mask as shapes: one for each node, or a single one for a whole block of nodes if all of them
        // are uncovered. The shapes are a little wider than high.
        var nodeSize = new Vector2(fowObjectSize * RadiusRatio, fowObjectSize);
        var blockSize = new Vector2(fowObjectBlockSize * RadiusRatio, fowObjectBlockSize);
        shapeMaterial.SetVector(MapShader.HexOrigin, new(map.HexOrigin, 0f, 0f));
        shapeMaterial.SetVector(MapShader.HexToWorld, map.HexToWorldM);
        // The shader expects half of each size, because it places the shapes around their centre.
        shapeMaterial.SetVector(MapShader.FowSize, new Vector4(nodeSize, blockSize.X, blockSize.Y) * 0.5f);
        CheckFogRefresh();
        // Each step of the cross-fade has to be drawn into the mask, so advance it only while the fog is drawn. If the last steps were
        // missing in the mask, newly uncovered areas would stay half covered.
        AdvanceBlend();
        var fog = GetCurrentFogOfWarComponent();
        UpdateBounds(map, fog);
        if (!fog.isFullyVisible)
        {
            fullyVisibleRendered = false;

            // DrawFogInstancing() first selects the mask as the render target. If it draws nothing afterwards, discard this command.
            var haveMasksChanged = DrawFogInstancing(fog);
            if (!haveMasksChanged) fowCB.Clear();
        }
        else if (!fullyVisibleRendered)
        {
            DrawFullVisible(fog);
            fullyVisibleRendered = true;
        }
        Graphics.Execute(fowCB);
        DrawFowCombine(world, fog.isFullyVisible);
    }

    /// <summary>Returns the state of the fog that is drawn.</summary>
    public static FogOfWarComponent GetCurrentFogOfWarComponent() =>
        FogOfWarUtil.tmpUnlockAllFogOfWar ? FogOfWarUtil.tmpFowData : FogOfWarUtil.fowData;

    /// <summary>Returns true when the current map can have fog, which is not the case for dungeons.</summary>
    public static bool IsFogValid() => World2D.Instance is { inDungeon: false };

    /// <summary>
    /// Copies a small part of the mask to a texture of its own, for the effect that lifts the fog there. The effect's shaders also receive
    /// the part of the world that this texture covers.
    /// </summary>
    /// <param name="minCoord">First node of the ground on which the fog is lifted, in the grid of the world.</param>
    /// <param name="maxCoord">Not used, because the copied part always has the same size.</param>
    public void CopyCurrentFogTexture(Int2 minCoord, Int2 maxCoord)
    {
        if (World2D.Instance?.mapInst is not { } map || fowCopyMat is not { } copyMaterial) return;
        fogBlockFxTex ??= new(EffectSize, EffectSize, depthBits: 0, TextureFormat.R8, mips: true)
        {
            Name = "[FogOfWarFx - RT]",
            Wrap = TextureWrap.Clamp,
        };

        // The part of the world that the mask covers: its minimum corner, and 1 divided by its size.
        var maskMin = new Vector2(fogBounds.X, fogBounds.Y);
        var maskSizeInv = new Vector2(fogBounds.Z, fogBounds.W);

        // Corner of the copied part in the mask, from 0 to 1. It lies a few nodes and pixels before the first node, so that the copy also
        // contains the fog next to the uncovered ground.
        var firstPosition = PositionOnGridOf(map, minCoord - fowBorderSize);
        var corner = (firstPosition - maskMin) * maskSizeInv - new Vector2(EffectMargin);

        // Copy() expects the size of the part as the number of times that it fits into the mask.
        fowFxCB.Clear();
        Copy(fowFxCB, fowRT, fogBlockFxTex, copyMaterial, new(corner, PartsPerMask, PartsPerMask));
        Graphics.Execute(fowFxCB);

        // The shaders expect the part of the world that was copied: its minimum corner, and 1 divided by its size.
        var partMin = corner / maskSizeInv + maskMin;
        var partSizeInv = maskSizeInv * PartsPerMask;
        ShaderGlobals.SetVector(MapShader.FogBlockFxBounds, new(partMin, partSizeInv.X, partSizeInv.Y));
        ShaderGlobals.SetTexture(MapShader.FogBlockFxTex, fogBlockFxTex);
    }

    /// <summary>
    /// Creates the mesh and the masks, and prepares the materials. The lights, which mark places in the clouds, use the same textures and
    /// settings as the clouds.
    /// </summary>
    protected override void OnCreated()
    {
        base.OnCreated();
        // When the scene is loaded again, a second component is created and destroyed at once. Its masks would be destroyed with it, so it
        // must not pass them to the shared materials.
        if (Existing != this) return;
        const MiscUtil.VertexLayout PositionAndTexcoord = MiscUtil.VertexLayout.Position | MiscUtil.VertexLayout.Texcoord;
        fowMesh = MiscUtil.CreatePlane(
            width: 1f, height: 1f, pivotW: 0f, pivotH: 0f, sub: 1, MiscUtil.PlaneType.XZ, PositionAndTexcoord);
        fowMesh.Name = "[FogOfWar-Plane]";
        // A map without fog is uncovered evenly, so the texture for this is plain white.
        fullyVisibleFowMat?.SetTexture(MapShader.MainTex, Texture2D.White);
        if (fowCombineMat is { } cloud && fowHightlightMat is { } light)
        {
            light.SetTexture(MapShader.GridTex, cloud.GetTexture(MapShader.GridTex));
            light.SetTexture(MapShader.NoiseTex, cloud.GetTexture(MapShader.NoiseTex));
            light.SetFloat(MapShader.CloudHeight, cloud.GetFloat(MapShader.CloudHeight));
            light.SetFloat(MapShader.CloudSpeed, cloud.GetFloat(MapShader.CloudSpeed));
            light.SetFloat(MapShader.NoiseWeight, cloud.GetFloat(MapShader.NoiseWeight));
            light.SetVector(MapShader.NoiseTexScaleOffset, cloud.GetVector(MapShader.NoiseTexScaleOffset));
        }
        CheckTexture();
        FogOfWarUtil.ResetFogBlockFlags();
        // The quality level may have been set before this component existed, so apply it now.
        QualityCtrlMgr.Instance.RegistChangeEvent(
            FeatureType.FogOfWar, level => QualityCtrlMgr.UpdateMatByFeatureLevel(fowCombineMat, level));
        QualityCtrlMgr.Instance.RefreshFeature(FeatureType.FogOfWar);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        ReleaseMasks();
        DestroyNow(fowMesh);
    }

    /// <summary>Draws the clouds over the ground in view, and the lights that the scripts have set.</summary>
    /// <param name="isFullyVisible">True for a map without fog. The clouds are then drawn only around the map.</param>
    void DrawFowCombine(World2D world, bool isFullyVisible)
    {
        if (fowCombineMat is not { } cloudMaterial) return;
        var layer = world.IsThumbView() ? World2D.thumbnailLayer : World2D.DefaultLayer;
        var cloudHeight = Camera.Main is { } camera
            ? cloudHeightOverCameraHeight.Evaluate(camera.Transform.Position.Y)
            : DefaultCloudHeight;
        cloudMaterial.SetVector(MapShader.ViewBounds, fogBounds);
        cloudMaterial.SetVector(MapShader.GridRange, FogOfWarUtil.fowGridParam);
        cloudMaterial.SetFloat(MapShader.CloudHeight, cloudHeight);
        if (isFullyVisible) DrawFullyCombine(cloudMaterial, layer);
        else
        {
            var center = (viewWMin + viewWMax) * 0.5f;
            var halfSize = (viewWMax - viewWMin) * (CloudOversize * 0.5f);
            DrawPlane(cloudMaterial, layer, center - halfSize, center + halfSize);
        }

        if (fowHightlightMat is not { } lightMaterial) return;
        // The lights use the same mask as the clouds, so they disappear where the ground is uncovered.
        lightMaterial.MainTexture = formerBlendingFowRT;
        lightMaterial.SetVector(MapShader.ViewBounds, fogBounds);
        lightMaterial.SetVector(MapShader.NoiseTexScaleOffset, cloudMaterial.GetVector(MapShader.NoiseTexScaleOffset));
        for (var i = 0; i < HighlightCount; i++)
        {
            var range = _HighlightRange[i];
            var isUnused = range.X == range.Y;
            if (isUnused) continue;
            fowHighlightProp.Clear();
            fowHighlightProp.SetVector(MapShader.HighlightColor, _HighlightColor[i]);
            // A range contains the minimum and maximum x, and then the minimum and maximum z.
            DrawPlane(lightMaterial, layer, new(range.X, range.Z), new(range.Y, range.W), fowHighlightProp);
        }
    }

    /// <summary>Draws the clouds around a map without fog, but not over the map itself.</summary>
    void DrawFullyCombine(Material cloudMaterial, int layer)
    {
        // The bounds contain the minimum corner of the mask (X and Y), and 1 divided by its size (Z and W).
        var maskMin = new Vector2(fogBounds.X, fogBounds.Y);
        var maskSize = new Vector2(1f / fogBounds.Z, 1f / fogBounds.W);
        // Clouds cover a strip along the edge of the mask (fullyVisibleBorder). The ground that the strip encloses counts as the map here.
        var mapMin = maskMin + fullyVisibleBorder;
        var mapMax = maskMin + maskSize - fullyVisibleBorder;

        // Draw a plane on each side of the map on which the view reaches beyond it. The planes above and below the map extend over its
        // corners. The planes to its left and right only cover the height of the map.
        var left = MathF.Min(mapMin.X, viewWMin.X);
        var right = MathF.Max(mapMax.X, viewWMax.X);
        var bottom = MathF.Max(mapMin.Y, viewWMin.Y);
        var top = MathF.Min(mapMax.Y, viewWMax.Y);
        if (mapMin.X > viewWMin.X) DrawPlane(cloudMaterial, layer, new(viewWMin.X, bottom), new(mapMin.X, top));
        if (mapMin.Y > viewWMin.Y) DrawPlane(cloudMaterial, layer, new(left, viewWMin.Y), new(right, mapMin.Y));
        if (mapMax.X < viewWMax.X) DrawPlane(cloudMaterial, layer, new(mapMax.X, bottom), new(viewWMax.X, top));
        if (mapMax.Y < viewWMax.Y) DrawPlane(cloudMaterial, layer, new(left, mapMax.Y), new(right, viewWMax.Y));
    }

    /// <summary>Draws a horizontal plane over a part of the ground.</summary>
    void DrawPlane(Material material, int layer, Vector2 min, Vector2 max, PropertyBlock? block = null)
    {
        var center = (min + max) * 0.5f;
        var size = max - min;
        var position = new Vector3(center.X, PlaneHeight, center.Y);
        var scale = new Vector3(size.X, PlaneThickness, size.Y);
        Graphics.DrawMesh(fowMesh, Matrix.Place(position, Quaternion.Identity, scale), material, layer, block: block);
    }
}
