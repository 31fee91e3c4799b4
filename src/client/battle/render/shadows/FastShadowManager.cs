using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Lays flat shadows of figures and props on the ground, after the opaque picture. A scene with figures carries one, with its materials.</summary>
public sealed partial class FastShadowManager : MonoSingletonT<FastShadowManager>
{
    /// <summary>How shadows are made.</summary>
    public enum ShadowMode { None, ProjShadow, ShadowMap }

    /// <summary>The most props of one draw call.</summary>
    public const int MAX_INSTANCED_COUNT = 32;

    public Material? shadowMaterial, shadowInstancedSkinnedMaterial;
    public float shadowStrength = 0.25f;

    /// <summary>Into this the figures' meshes add their shadows, too.</summary>
    [NonSerialized] public CommandBuffer? shadowCB;

    public ShadowMode currentMode { get; private set; }

    /// <summary>Only the shadows of this camera are drawn.</summary>
    public void SetRenderCamera(Camera? camera) { }

    public void SetShadowMode(FastShadowMode mode) { }

    /// <param name="force">Also where nothing changes.</param>
    public void ToggleShadowMap(bool useShadowMap, bool force) { }

    public void AddShadowCaster(FastShadowCaster caster) { }
    public void RemoveShadowCaster(FastShadowCaster caster) { }

    /// <summary>Whether a place is near enough to the camera.</summary>
    public bool CanCastShadow(Vector3 position) => false;

    /// <summary>Begins the shadows of a frame anew; <see cref="InstancedThread.MainThreadUpdate"/> calls it before the figures add theirs.</summary>
    public void UpdateShadow() { }
}
