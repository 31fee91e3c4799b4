namespace Trelm.Battle;

/// <summary>Gives its renderer other materials when a clip or a control says so.</summary>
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
