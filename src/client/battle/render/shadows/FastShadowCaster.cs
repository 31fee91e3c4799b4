namespace Trelm.Battle;

/// <summary>Gives a prop, such as a tree or a house, a flat shadow on the ground while the prop is in view.</summary>
public sealed class FastShadowCaster : Component
{
    /// <summary>Index in the manager's list of props, or -1 when the prop is not in the list.</summary>
    [NonSerialized] public int idxInManager = -1;

    /// <summary>
    /// The mesh that casts the shadow. The shadows of all props with the same mesh are drawn together. If it is null, <see cref="render"/>
    /// is drawn on its own.
    /// </summary>
    public Mesh? mesh;

    /// <summary>The renderer of the object that casts the shadow, such as a tree or a house.</summary>
    public Renderer? render;

    /// <summary>Adds the prop to the shadow manager when it comes into view, and removes it when it leaves the view.</summary>
    protected override void OnLateFrame()
    {
        if (render == null || !render.CastsShadows) return;
        var isInManager = idxInManager >= 0;
        if (render.IsVisible == isInManager) return;
        if (render.IsVisible) FastShadowManager.Existing?.AddShadowCaster(this);
        else FastShadowManager.Existing?.RemoveShadowCaster(this);
    }

    /// <summary>
    /// Removes the shadow of a disabled or destroyed prop. <see cref="OnLateFrame"/>, which checks whether the prop is in view, is no
    /// longer called then.
    /// </summary>
    protected override void OnDisabled() => FastShadowManager.Existing?.RemoveShadowCaster(this);
}
