using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>
/// Draws flat shadows of figures and props on the ground, after the camera has drawn all opaque objects. Each scene with figures contains
/// this component, which also defines the materials of the shadows.
/// </summary>
public sealed partial class FastShadowManager : MonoSingletonT<FastShadowManager>
{
    /// <summary>The kinds of shadows: none, flat ones on the ground, or shadow maps.</summary>
    public enum ShadowMode { None, ProjShadow, ShadowMap }

    /// <summary>Maximum number of props in one draw call.</summary>
    public const int MAX_INSTANCED_COUNT = 32;

    /// <summary>Props have no shadows when the square of the culling distance is not above this value.</summary>
    const float LeastDistanceSqr = 0.1f;

    public Material? shadowMaterial, shadowInstancedSkinnedMaterial;
    public float shadowStrength = 0.25f;

    /// <summary>The commands that draw the shadows of a frame. The meshes of the figures also add theirs here.</summary>
    [NonSerialized] public CommandBuffer? shadowCB;

    readonly Matrix[] shadowMatrices = new Matrix[MAX_INSTANCED_COUNT];
    readonly Dictionary<Mesh, ShadowCasters> meshCasters = [];
    readonly ShadowCasters skinnedMeshCasters = new(8);
    FeatureShadow shadowFeature = null!;
    FastShadowMode? shadowMode;
    Camera? renderCamera;
    bool enableShadowMap;
    float cullingDistanceSqr;

    public ShadowMode currentMode { get; private set; }

    /// <summary>
    /// True when the scene wants shadow maps and the quality settings allow them. This is only a flag: the client does not draw shadow
    /// maps.
    /// </summary>
    public bool areShadowMapsOn { get; internal set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        shadowCB = new() { Name = "[ProjShadow-CB]" };
        shadowFeature = QualityCtrlMgr.Instance.GetFeature<FeatureShadow>(FeatureType.Shadow)!;
        shadowFeature.onLevelChanged = OnLevelChanged;
        OnLevelChanged(shadowFeature.level);
        // The camera and the main light may have been created before this component. Use them now, because they will not register again.
        SetRenderCamera(Camera.Main);
        var mode = FastShadowMode.Latest;
        if (mode != null) SetShadowMode(mode);
    }

    protected override void OnDestroyed()
    {
        SetRenderCamera(null);
        if (shadowFeature.onLevelChanged == OnLevelChanged) shadowFeature.onLevelChanged = null;
        base.OnDestroyed();
    }

    /// <summary>Selects the only camera that draws shadows, or none with null.</summary>
    public void SetRenderCamera(Camera? camera)
    {
        if (shadowCB is null) return;
        if (renderCamera != null) renderCamera.Detach(CameraMoment.AfterOpaque, shadowCB);
        renderCamera = camera;
        if (camera != null) camera.Attach(CameraMoment.AfterOpaque, shadowCB);
    }

    public void SetShadowMode(FastShadowMode mode)
    {
        shadowMode = mode;
        currentMode = mode.mode;
        ToggleShadowMap(mode.mode == ShadowMode.ShadowMap, force: true);
        ShaderGlobals.SetVector(UnitShader.ProjShadowParam, new(mode.Transform.Forward, shadowStrength));
    }

    /// <param name="force">True to apply the settings even if the value stays the same.</param>
    public void ToggleShadowMap(bool useShadowMap, bool force)
    {
        if (useShadowMap == enableShadowMap && !force) return;
        enableShadowMap = useShadowMap;
        areShadowMapsOn = useShadowMap && cullingDistanceSqr > 0f;
        if (shadowMode != null && shadowMode.shadowLight is { } light) light.ShadowStrength = shadowStrength;
    }

    /// <summary>
    /// Starts to draw the shadow of a prop. Nothing happens if the scene has no flat shadows or the prop has already been added.
    /// </summary>
    public void AddShadowCaster(FastShadowCaster caster)
    {
        if (renderCamera == null || currentMode != ShadowMode.ProjShadow || caster.idxInManager >= 0) return;
        CastersOf(caster).Add(caster);
    }

    public void RemoveShadowCaster(FastShadowCaster caster)
    {
        if (caster.idxInManager < 0) return;
        CastersOf(caster).Remove(caster);
        caster.idxInManager = -1;
    }

    /// <summary>Returns whether a position is near enough to the camera for a shadow.</summary>
    public bool CanCastShadow(Vector3 position) =>
        renderCamera != null && Vector3.DistanceSquared(renderCamera.Transform.Position, position) <= cullingDistanceSqr;

    /// <summary>
    /// Clears the shadows of the last frame and draws those of the props. <see cref="InstancedThread.MainThreadUpdate"/> calls this before
    /// the figures add their shadows.
    /// </summary>
    public void UpdateShadow()
    {
        shadowCB?.Clear();
        if (renderCamera == null || shadowMode == null) return;
        if (shadowFeature.level == FeatureLevel.Off)
        {
            ToggleShadowMap(false, force: false);
            return;
        }
        currentMode = World2D.Instance is { inDungeon: true } ? ShadowMode.ShadowMap : shadowMode.mode;
        ToggleShadowMap(currentMode == ShadowMode.ShadowMap, force: false);
        RenderShadow();
    }

    void RenderShadow()
    {
        cullingDistanceSqr = shadowFeature.cullingDistance * shadowFeature.cullingDistance;
        if (cullingDistanceSqr <= LeastDistanceSqr || shadowMaterial == null) return;
        foreach (var (mesh, casters) in meshCasters)
        {
            var count = 0;
            foreach (var caster in casters)
            {
                if (caster == null || !CanCastShadow(caster.Transform.Position)) continue;
                shadowMatrices[count++] = caster.Transform.LocalToWorld;
                if (count < MAX_INSTANCED_COUNT) continue;
                shadowCB!.DrawInstances(mesh, shadowMatrices, shadowMaterial, pass: 0);
                count = 0;
            }
            shadowCB!.DrawInstances(mesh, shadowMatrices.AsSpan(0, count), shadowMaterial, pass: 0);
        }
        foreach (var caster in skinnedMeshCasters)
        {
            if (caster == null || caster.render == null || !CanCastShadow(caster.Transform.Position)) continue;
            shadowCB!.DrawRenderer(caster.render, shadowMaterial, pass: 0);
        }
    }

    void OnLevelChanged(FeatureLevel level)
    {
        cullingDistanceSqr = shadowFeature.cullingDistance * shadowFeature.cullingDistance;
        ToggleShadowMap(enableShadowMap, force: true);
    }

    ShadowCasters CastersOf(FastShadowCaster caster)
    {
        if (caster.mesh is not { } mesh) return skinnedMeshCasters;
        if (!meshCasters.TryGetValue(mesh, out var casters))
        {
            casters = new(4);
            meshCasters.Add(mesh, casters);
        }
        return casters;
    }
}
