namespace Trelm.Hexagons;

/// <summary>Base of components that are ticked by their group instead of receiving the engine's frame callbacks.</summary>
[ScriptName("Hexagons.Updatable")]
public abstract class Updatable : Component
{
    /// <summary>
    /// Index of this component in its group, or -1 before it is first enabled. Not valid while the component is disabled.
    /// </summary>
    [Exposed] public int idxInGroup { get; set; } = -1;

    [Exposed] public virtual void Tick() { }
    [Exposed] public virtual void LateTick() { }

    /// <summary>Runs the code that normally runs when the component is enabled.</summary>
    [Exposed] public void OnEnable() => OnEnabled();

    /// <summary>Runs the code that normally runs when the component is disabled.</summary>
    [Exposed] public void OnDisable() => OnDisabled();
}
