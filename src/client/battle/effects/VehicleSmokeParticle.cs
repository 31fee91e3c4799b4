namespace Trelm.Battle;

/// <summary>
/// The dust and smoke behind a moving vehicle. For two groups of particle systems, curves over real time in seconds define how many
/// particles they emit while the smoke fades in or out.
/// </summary>
public sealed class VehicleSmokeParticle : Component
{
    public List<ParticleSystem> ListPSA = [], ListPSB = [];
    public Curve? CurveFadeInA, CurveFadeOutA, CurveFadeInB, CurveFadeOutB;

    /// <summary>Seconds for which the effect is kept after it has faded out.</summary>
    public float RemoveTime;

    Curve? curveA, curveB;
    float beginTime;
    bool isFading;

    public void FadeIn() => Begin(CurveFadeInA, CurveFadeInB);
    public void FadeOut() => Begin(CurveFadeOutA, CurveFadeOutB);

    protected override void OnFrame()
    {
        if (!isFading) return;
        var time = Clock.RealTime - beginTime;
        var duration = MathF.Max(curveA?.Duration ?? 0f, curveB?.Duration ?? 0f);
        isFading = time <= duration;
        Emit(ListPSA, curveA, time);
        Emit(ListPSB, curveB, time);
    }

    static void Emit(List<ParticleSystem> particles, Curve? curve, float time)
    {
        if (curve is null) return;
        foreach (var system in particles) system.EmissionRate = curve.Evaluate(time);
    }

    void Begin(Curve? a, Curve? b)
    {
        curveA = a;
        curveB = b;
        beginTime = Clock.RealTime;
        isFading = true;
    }
}
