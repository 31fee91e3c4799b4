using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>Lays flat shadows of figures and props on the ground, after the opaque picture. A scene with figures carries one, with its materials.</summary>
public sealed partial class FastShadowManager : MonoSingletonT<FastShadowManager>
{
    /// <summary>How shadows are made.</summary>
    public enum ShadowMode { None, ProjShadow, ShadowMap }

    /// <summary>The most props of one draw call.</summary>
    public const int MAX_INSTANCED_COUNT = 32;

    /// <summary>Below this square of the distance no prop throws a shadow.</summary>
    const float LeastDistanceSqr = 0.1f;

    public Material? shadowMaterial, shadowInstancedSkinnedMaterial;
    public float shadowStrength = 0.25f;

    /// <summary>Into this the figures' meshes add their shadows, too.</summary>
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

    /// <summary>Whether shadow maps are asked for at this distance and quality; nobody draws them here.</summary>
    public bool areShadowMapsOn { get; internal set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        shadowCB = new() { Name = "[ProjShadow-CB]" };
        shadowFeature = QualityCtrlMgr.Instance.GetFeature<FeatureShadow>(FeatureType.Shadow)!;
        shadowFeature.onLevelChanged = OnLevelChanged;
        OnLevelChanged(shadowFeature.level);
        // camera and light may have been there before
        SetRenderCamera(Camera.Main);
        if (FastShadowMode.Latest is { } mode && mode != null) SetShadowMode(mode);
    }

    protected override void OnDestroyed()
    {
        SetRenderCamera(null);
        if (shadowFeature.onLevelChanged == OnLevelChanged) shadowFeature.onLevelChanged = null;
        base.OnDestroyed();
    }

    /// <summary>Only the shadows of this camera are drawn.</summary>
    public void SetRenderCamera(Camera? camera)
    {
        if (shadowCB is null) return;
        if (renderCamera != null) renderCamera.Detach(CameraMoment.AfterOpaque, shadowCB);
        renderCamera = camera;
        if (camera != null) camera.Attach(CameraMoment.AfterOpaque, shadowCB);
    }

    public void SetShadowMode(FastShadowMode mode)
    {
        (shadowMode, currentMode) = (mode, mode.mode);
        ToggleShadowMap(mode.mode == ShadowMode.ShadowMap, force: true);
        ShaderGlobals.SetVector(UnitShader.ProjShadowParam, new(mode.Transform.Forward, shadowStrength));
    }

    /// <param name="force">Also where nothing changes.</param>
    public void ToggleShadowMap(bool useShadowMap, bool force)
    {
        if (useShadowMap == enableShadowMap && !force) return;
        enableShadowMap = useShadowMap;
        areShadowMapsOn = useShadowMap && cullingDistanceSqr > 0f;
        if (shadowMode != null && shadowMode.shadowLight is { } light) light.ShadowStrength = shadowStrength;
    }

    /// <summary>Only where flat shadows are in force. A prop stands in one list, once.</summary>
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

    /// <summary>Whether a place is near enough to the camera.</summary>
    public bool CanCastShadow(Vector3 position) =>
        renderCamera != null && Vector3.DistanceSquared(renderCamera.Transform.Position, position) <= cullingDistanceSqr;

    /// <summary>Begins the shadows of a frame anew; <see cref="InstancedThread.MainThreadUpdate"/> calls it before the figures add theirs.</summary>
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
            if (caster != null && caster.render != null && CanCastShadow(caster.Transform.Position)) shadowCB!.DrawRenderer(caster.render, shadowMaterial, pass: 0);
    }

    void OnLevelChanged(FeatureLevel level)
    {
        cullingDistanceSqr = shadowFeature.cullingDistance * shadowFeature.cullingDistance;
        ToggleShadowMap(enableShadowMap, force: true);
    }

    ShadowCasters CastersOf(FastShadowCaster caster)
    {
        if (caster.mesh is not { } mesh) return skinnedMeshCasters;
        if (!meshCasters.TryGetValue(mesh, out var casters)) meshCasters.Add(mesh, casters = new(4));
        return casters;
    }
}
