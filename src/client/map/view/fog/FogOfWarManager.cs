using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>The cloud over what the player hasn't uncovered. Its shape is kept in masks, which grow by what was uncovered and fade from one to the next.</summary>
public sealed partial class FogOfWarManager : MonoSingletonT<FogOfWarManager>
{
    const int MaskSize = 1024, EffectSize = 64, HighlightCount = 4;

    /// <summary>The cloud reaches a little beyond the view.</summary>
    const float Beyond = 1.2f, CloudThickness = 0.1f, UsualCloudHeight = 10f;

    /// <summary>An effect's window of the mask begins three of its points before the nodes, and is a sixteenth of it.</summary>
    const float EffectMargin = 3f / MaskSize, EffectScale = 16f;

    public bool visible = true;

    /// <summary>How large a node and a block of nodes appear in the mask, in world units.</summary>
    public float fowObjectSize = 18f, fowObjectBlockSize = 130f;

    /// <summary>How much of the cross-fade passes in a second.</summary>
    public float percentagePerSec = 1f;

    /// <summary>Nodes around the map that the mask covers, too.</summary>
    public Int2 fowBorderSize = new(5, 5);

    /// <summary>Over the camera's height.</summary>
    public Curve cloudHeightOverCameraHeight = new();

    /// <summary>How far the cloud around an open map reaches over its edge.</summary>
    public Vector2 fullyVisibleBorder = new(50f, 50f);

    /// <summary>Draw the mask; copy it; and the cloud itself, whose detail follows the quality setting.</summary>
    public Material? fowMat, fullyVisibleFowMat, fowCopyMat, fowCombineMat, fowHightlightMat;

    /// <summary>The scripts' lights in the fog: a colour, and the least and greatest x, then z.</summary>
    [NonSerialized] public readonly Vector4[] _HighlightColor = [.. Enumerable.Repeat(Vector4.One, HighlightCount)], _HighlightRange = new Vector4[HighlightCount];

    /// <summary>Asks once for a refresh without the cross-fade.</summary>
    [NonSerialized] public bool refreshImmediately;

    /// <summary>For developers.</summary>
    [NonSerialized] public bool render = true;

    readonly PropertyBlock fowProp = new(), fowHighlightProp = new(), fowBlendProp = new();
    readonly CommandBuffer fowCB = new() { Name = "[FogOfWar-CB]" }, fowFxCB = new() { Name = "[FogOfWarFx-CB]" };
    Mesh fowMesh = null!;
    Int2 viewMin, viewMax;
    Vector2 viewWMin, viewWMax;

    /// <summary>The part of the world that the masks cover: its corner, and 1 / its size.</summary>
    Vector4 fogBounds;
    bool fullyVisibleRendered;

    /// <summary>Once a frame, with the ground in view.</summary>
    public void UpdateFog(Vector2 min, Vector2 max)
    {
        if (!visible || World2D.Instance is not { } world) return;
        (viewWMin, viewWMax) = (min, max);
        (viewMin, viewMax) = (world.GetNodeCoord(min.X, min.Y), world.GetNodeCoord(max.X, max.Y));
        fowCB.Clear();
        if (!render || !IsFogValid() || world.mapInst is not { } map || fowMat is not { } shapes) return;
        shapes.SetVector(MapShader.HexOrigin, new(map.HexOrigin, 0f, 0f));
        shapes.SetVector(MapShader.HexToWorld, map.HexToWorldM);
        shapes.SetVector(MapShader.FowSize, new Vector4(fowObjectSize * 1.1547005f, fowObjectSize, fowObjectBlockSize * 1.1547005f, fowObjectBlockSize) * 0.5f);
        CheckFogRefresh();
        // not while nobody draws it: the rest of what was uncovered would never come
        AdvanceBlend();
        var fog = GetCurrentFogOfWarComponent();
        UpdateBounds(map, fog);
        if (!fog.isFullyVisible)
        {
            fullyVisibleRendered = false;
            if (!DrawFogInstancing(fog)) fowCB.Clear();
        }
        else if (!fullyVisibleRendered)
        {
            DrawFullVisible(fog);
            fullyVisibleRendered = true;
        }
        Graphics.Execute(fowCB);
        DrawFowCombine(world, fog.isFullyVisible);
    }

    public static FogOfWarComponent GetCurrentFogOfWarComponent() => FogOfWarUtil.tmpUnlockAllFogOfWar ? FogOfWarUtil.tmpFowData : FogOfWarUtil.fowData;

    /// <summary>Dungeons have no fog.</summary>
    public static bool IsFogValid() => World2D.Instance is { inDungeon: false };

    /// <summary>Keeps the fog around a node as it is now, for the effect that lifts it.</summary>
    /// <param name="maxCoord">Not needed: the window has one size.</param>
    public void CopyCurrentFogTexture(Int2 minCoord, Int2 maxCoord)
    {
        if (World2D.Instance?.mapInst is not { } map || fowCopyMat is not { } copy) return;
        var corner = (PlaceOf(minCoord - fowBorderSize, map) - new Vector2(fogBounds.X, fogBounds.Y)) * new Vector2(fogBounds.Z, fogBounds.W) - new Vector2(EffectMargin);
        fogBlockFxTex ??= new(EffectSize, EffectSize, 0, TextureFormat.R8, mips: true) { Name = "[FogOfWarFx - RT]", Wrap = TextureWrap.Clamp };
        fowFxCB.Clear();
        Copy(fowFxCB, fowRT, fogBlockFxTex, copy, new(corner, EffectScale, EffectScale));
        Graphics.Execute(fowFxCB);
        ShaderGlobals.SetVector(MapShader.FogBlockFxBounds, new(corner.X / fogBounds.Z + fogBounds.X, corner.Y / fogBounds.W + fogBounds.Y, fogBounds.Z * EffectScale, fogBounds.W * EffectScale));
        ShaderGlobals.SetTexture(MapShader.FogBlockFxTex, fogBlockFxTex);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        // a twin from a scene that is loaded again goes at once: the masks it would put into the materials go with it
        if (Existing != this) return;
        fowMesh = MiscUtil.CreatePlane(1f, 1f, 0f, 0f, 1, MiscUtil.PlaneType.XZ, MiscUtil.VertexLayout.Position | MiscUtil.VertexLayout.Texcoord);
        fowMesh.Name = "[FogOfWar-Plane]";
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
        // the level was chosen while there was no fog to tell it to
        QualityCtrlMgr.Instance.RegistChangeEvent(FeatureType.FogOfWar, level => QualityCtrlMgr.UpdateMatByFeatureLevel(fowCombineMat, level));
        QualityCtrlMgr.Instance.RefreshFeature(FeatureType.FogOfWar);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        ReleaseMasks();
        DestroyNow(fowMesh);
    }

    /// <summary>Covers the part of the ground that is in view, and lights up what the scripts want.</summary>
    void DrawFowCombine(World2D world, bool isFullyVisible)
    {
        if (fowCombineMat is not { } cloud) return;
        var layer = world.IsThumbView() ? World2D.thumbnailLayer : 0;
        cloud.SetVector(MapShader.ViewBounds, fogBounds);
        cloud.SetVector(MapShader.GridRange, FogOfWarUtil.fowGridParam);
        cloud.SetFloat(MapShader.CloudHeight, Camera.Main is { } camera ? cloudHeightOverCameraHeight.Evaluate(camera.Transform.Position.Y) : UsualCloudHeight);
        if (isFullyVisible) DrawFullyCombine(cloud, layer);
        else
        {
            Vector2 center = (viewWMin + viewWMax) * 0.5f, reach = (viewWMax - viewWMin) * (Beyond * 0.5f);
            Draw(cloud, layer, center - reach, center + reach);
        }
        if (fowHightlightMat is not { } light) return;
        light.MainTexture = formerBlendingFowRT;
        light.SetVector(MapShader.ViewBounds, fogBounds);
        light.SetVector(MapShader.NoiseTexScaleOffset, cloud.GetVector(MapShader.NoiseTexScaleOffset));
        for (var i = 0; i < HighlightCount; i++)
        {
            var range = _HighlightRange[i];
            if (range.X == range.Y) continue;
            fowHighlightProp.Clear();
            fowHighlightProp.SetVector(MapShader.HighlightColor, _HighlightColor[i]);
            Draw(light, layer, new(range.X, range.Z), new(range.Y, range.W), fowHighlightProp);
        }
    }

    /// <summary>Around an open map, but not over it.</summary>
    void DrawFullyCombine(Material cloud, int layer)
    {
        var min = new Vector2(fogBounds.X, fogBounds.Y) + fullyVisibleBorder;
        var max = new Vector2(fogBounds.X + 1f / fogBounds.Z, fogBounds.Y + 1f / fogBounds.W) - fullyVisibleBorder;
        float left = MathF.Min(min.X, viewWMin.X), right = MathF.Max(max.X, viewWMax.X), low = MathF.Max(min.Y, viewWMin.Y), high = MathF.Min(max.Y, viewWMax.Y);
        if (min.X > viewWMin.X) Draw(cloud, layer, new(viewWMin.X, low), new(min.X, high));
        if (min.Y > viewWMin.Y) Draw(cloud, layer, new(left, viewWMin.Y), new(right, min.Y));
        if (max.X < viewWMax.X) Draw(cloud, layer, new(max.X, low), new(viewWMax.X, high));
        if (max.Y < viewWMax.Y) Draw(cloud, layer, new(left, max.Y), new(right, viewWMax.Y));
    }

    void Draw(Material material, int layer, Vector2 min, Vector2 max, PropertyBlock? block = null)
    {
        Vector2 center = (min + max) * 0.5f, size = max - min;
        Graphics.DrawMesh(fowMesh, Matrix.Place(new(center.X, CloudThickness, center.Y), Quaternion.Identity, new(size.X, CloudThickness, size.Y)), material, layer, block: block);
    }
}
