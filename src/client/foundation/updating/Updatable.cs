namespace Trelm.Hexagons;

/// <summary>A component that its group ticks, in place of frame callbacks of its own.</summary>
[ScriptName("Hexagons.Updatable")]
public abstract class Updatable : Component
{
    /// <summary>Its place in its group, -1 in none.</summary>
    [Exposed] public int idxInGroup { get; set; } = -1;

    [Exposed] public virtual void Tick() { }
    [Exposed] public virtual void LateTick() { }

    /// <summary>What also happens when it is enabled, and disabled.</summary>
    [Exposed] public void OnEnable() => OnEnabled();

    /// <inheritdoc cref="OnEnable"/>
    [Exposed] public void OnDisable() => OnDisabled();
}
