namespace Trelm.Battle;

/// <summary>Selects the kind of shadows in a scene. This component belongs on the object of the main light.</summary>
public sealed class FastShadowMode : Component
{
    public FastShadowManager.ShadowMode mode;

    /// <summary>The component that was enabled last. A shadow manager that is created after it takes the settings from here.</summary>
    internal static FastShadowMode? Latest { get; private set; }

    /// <summary>The main light of the scene.</summary>
    internal Light? shadowLight { get; private set; }

    protected override void OnEnabled()
    {
        Latest = this;
        shadowLight = Object.Get<Light>();
        FastShadowManager.Existing?.SetShadowMode(this);
    }
}
