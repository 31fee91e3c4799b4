namespace Trelm.Battle;

/// <summary>
/// Replaces the materials of its renderer when <see cref="Trigger"/> is called. Events of animation clips and of UI controls can do that.
/// </summary>
public sealed class SwitchMaterial : Component
{
    /// <summary>The new materials.</summary>
    public Material[] m_materials = [];

    Renderer? m_renderer;

    /// <summary>Replaces all materials of the renderer on this object by <see cref="m_materials"/>.</summary>
    public void Trigger()
    {
        if (m_renderer is { } renderer) renderer.SharedMaterials = m_materials;
    }

    protected override void OnStarted() => m_renderer = Get<Renderer>();
}
