namespace Trelm.Battle;

/// <summary>Says how a scene makes its shadows; it stands on the main light.</summary>
public sealed class FastShadowMode : Component
{
    public FastShadowManager.ShadowMode mode;

    internal Light? shadowLight { get; private set; }

    protected override void OnEnabled()
    {
        shadowLight = Object.Get<Light>();
        FastShadowManager.Instance?.SetShadowMode(this);
    }
}
