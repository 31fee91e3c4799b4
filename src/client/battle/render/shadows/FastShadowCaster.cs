namespace Trelm.Battle;

/// <summary>Lets a prop throw a flat shadow while it is in view.</summary>
public sealed class FastShadowCaster : Component
{
    /// <summary>Its place in the manager's list; -1 outside.</summary>
    [NonSerialized] public int idxInManager = -1;

    /// <summary>Props of one mesh are drawn together; without it the renderer is drawn.</summary>
    public Mesh? mesh;
    public Renderer? render;

    protected override void OnLateFrame()
    {
        if (render == null || !render.CastsShadows || render.IsVisible == idxInManager >= 0) return;
        if (render.IsVisible) FastShadowManager.Existing?.AddShadowCaster(this);
        else FastShadowManager.Existing?.RemoveShadowCaster(this);
    }

    /// <summary>Also when it ends. Nobody looks whether something that is switched off is in view.</summary>
    protected override void OnDisabled() => FastShadowManager.Existing?.RemoveShadowCaster(this);
}
