using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>
/// Draws flat shadows on the ground for figures and for props, such as trees and houses. This happens after the camera has drawn all opaque
/// objects. Each scene with figures contains this component, which also holds the materials of the shadows.
/// </summary>
public sealed partial class FastShadowManager : MonoSingletonT<FastShadowManager>
{
    /// <summary>The kinds of shadows: none, flat ones on the ground, or shadow maps.</summary>
    public enum ShadowMode { None, ProjShadow, ShadowMap }

    /// <summary>Maximum number of props in one draw call.</summary>
    public const int MAX_INSTANCED_COUNT = 32;

    /// <summary>Props have no shadows when the square of the culling distance is not above this value.</summary>
    const float LeastDistanceSqr = 0.1f;

    /// <summary>Material for the shadows of rigid meshes.</summary>
    public Material? shadowMaterial;

    /// <summary>Material for the shadows of animated figures. Each figure mesh uses a copy of it.</summary>
    public Material? shadowInstancedSkinnedMaterial;

    /// <summary>How dark the shadows are, from 0 to 1.</summary>
    public float shadowStrength = 0.25f;

    /// <summary>The commands that draw the shadows of a frame. The meshes of the figures also add theirs here.</summary>
    [NonSerialized] public CommandBuffer? shadowCB;

    /// <summary>The places of the props in one draw call.</summary>
    readonly Matrix[] shadowMatrices = new Matrix[MAX_INSTANCED_COUNT];

    /// <summary>The visible props of each mesh.</summary>
    readonly Dictionary<Mesh, ShadowCasters> meshCasters = [];

    /// <summary>The visible props that are drawn one by one, with their own renderers.</summary>
    readonly ShadowCasters skinnedMeshCasters = new(8);

    /// <summary>The quality settings for shadows.</summary>
    FeatureShadow shadowFeature = null!;

    /// <summary>The settings of the scene.</summary>
    FastShadowMode? shadowMode;

    /// <summary>The only camera that draws shadows.</summary>
    Camera? renderCamera;
    bool enableShadowMap;

    /// <summary>Square of the largest distance from the camera at which objects have shadows.</summary>
    float cullingDistanceSqr;

    /// <summary>The kind of shadows that is used at the moment.</summary>
    public ShadowMode currentMode { get; private set; }

    /// <summary>
    /// True when the scene wants shadow maps and the quality settings allow them. This is only a flag: the client does not draw shadow
    /// maps.
    /// </summary>
    public bool areShadowMapsOn { get; internal set; }

    /// <summary>Reads the quality settings, and connects the shadows to the camera and the main light.</summary>
    protected override void OnCreated()
    {
        base.OnCreated();
        shadowCB = new() { Name = "[ProjShadow-CB]" };
        shadowFeature = QualityCtrlMgr.Instance.GetFeature<FeatureShadow>(FeatureType.Shadow)!;
        shadowFeature.onLevelChanged = OnLevelChanged;
        OnLevelChanged(shadowFeature.level);
        // The camera and the scene's settings, which are a component of the main light, may be older than this manager. They register only
        // when they are created or enabled, so fetch them here.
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

    /// <summary>Applies the settings of a scene.</summary>
    public void SetShadowMode(FastShadowMode mode)
    {
        shadowMode = mode;
        currentMode = mode.mode;
        ToggleShadowMap(mode.mode == ShadowMode.ShadowMap, force: true);
        ShaderGlobals.SetVector(UnitShader.ProjShadowParam, new(mode.Transform.Forward, shadowStrength));
    }

    /// <summary>Switches shadow maps on or off.</summary>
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

    /// <summary>Stops drawing the shadow of a prop.</summary>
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
            ToggleShadowMap(useShadowMap: false, force: false);
            return;
        }
        // Dungeons use shadow maps, whatever the scene selects. So objects that come into view there get no flat shadows.
        currentMode = World2D.Instance is { inDungeon: true } ? ShadowMode.ShadowMap : shadowMode.mode;
        ToggleShadowMap(currentMode == ShadowMode.ShadowMap, force: false);
        RenderShadow();
    }

    /// <summary>Adds the commands that draw the shadows of the props. Props with the same mesh share a draw call.</summary>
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
            // Draw the rest, which does not fill a whole draw call.
            shadowCB!.DrawInstances(mesh, shadowMatrices.AsSpan(0, count), shadowMaterial, pass: 0);
        }
        foreach (var caster in skinnedMeshCasters)
        {
            if (caster == null || caster.render == null || !CanCastShadow(caster.Transform.Position)) continue;
            shadowCB!.DrawRenderer(caster.render, shadowMaterial, pass: 0);
        }
    }

    /// <summary>Applies new quality settings.</summary>
    void OnLevelChanged(FeatureLevel level)
    {
        cullingDistanceSqr = shadowFeature.cullingDistance * shadowFeature.cullingDistance;
        ToggleShadowMap(enableShadowMap, force: true);
    }

    /// <summary>
    /// Returns the list to which a prop belongs: that of its mesh or, for a prop that is drawn with its own renderer,
    /// <see cref="skinnedMeshCasters"/>.
    /// </summary>
    ShadowCasters CastersOf(FastShadowCaster caster)
    {
        // Props with a skinned mesh leave this field empty: their shadow needs the current pose, which only their own renderer knows.
        if (caster.mesh is not { } mesh) return skinnedMeshCasters;
        if (!meshCasters.TryGetValue(mesh, out var casters))
        {
            casters = new(4);
            meshCasters.Add(mesh, casters);
        }
        return casters;
    }
}
