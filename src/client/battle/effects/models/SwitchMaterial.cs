namespace Trelm.Battle;

/// <summary>
/// Replaces the materials of its renderer. Events of animation clips and UI controls call <see cref="Trigger"/> for that.
/// </summary>
public sealed class SwitchMaterial : Component
{
    public Material[] m_materials = [];

    Renderer? m_renderer;

    public void Trigger()
    {
        if (m_renderer is { } renderer) renderer.SharedMaterials = m_materials;
    }

    protected override void OnStarted() => m_renderer = Get<Renderer>();
}
