namespace Trelm.Battle;

/// <summary>Says how a scene makes its shadows; it stands on the main light.</summary>
public sealed class FastShadowMode : Component
{
    public FastShadowManager.ShadowMode mode;

    /// <summary>The one enabled last: the manager of the scene may come after it.</summary>
    internal static FastShadowMode? Latest { get; private set; }

    internal Light? shadowLight { get; private set; }

    protected override void OnEnabled()
    {
        Latest = this;
        shadowLight = Object.Get<Light>();
        FastShadowManager.Existing?.SetShadowMode(this);
    }
}
