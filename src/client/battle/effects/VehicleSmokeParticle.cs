namespace Trelm.Battle;

/// <summary>The dust and smoke behind a vehicle that drives.</summary>
public sealed class VehicleSmokeParticle : Component
{
    public List<ParticleSystem> ListPSA = [], ListPSB = [];
    public Curve? CurveFadeInA, CurveFadeOutA, CurveFadeInB, CurveFadeOutB;

    /// <summary>Seconds that it stays after it has faded.</summary>
    public float RemoveTime;

    public void FadeIn() { }
    public void FadeOut() { }
}
