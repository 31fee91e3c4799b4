namespace Trelm.Battle;

/// <summary>
/// The dust and smoke behind a moving vehicle, which fade in when it starts and fade out when it stops. There are two groups of particle
/// systems, A and B. For each group, one curve defines the emission rate during the fade-in, and another one during the fade-out.
/// </summary>
public sealed class VehicleSmokeParticle : Component
{
    /// <summary>Group A: the particle systems that follow <see cref="CurveFadeInA"/> and <see cref="CurveFadeOutA"/>.</summary>
    public List<ParticleSystem> ListPSA = [];

    /// <summary>Group B: the particle systems that follow <see cref="CurveFadeInB"/> and <see cref="CurveFadeOutB"/>.</summary>
    public List<ParticleSystem> ListPSB = [];

    /// <summary>Emission rate of <see cref="ListPSA"/> over the seconds since the smoke began to fade in.</summary>
    public Curve? CurveFadeInA;

    /// <summary>Emission rate of <see cref="ListPSA"/> over the seconds since the smoke began to fade out.</summary>
    public Curve? CurveFadeOutA;

    /// <summary>Emission rate of <see cref="ListPSB"/> over the seconds since the smoke began to fade in.</summary>
    public Curve? CurveFadeInB;

    /// <summary>Emission rate of <see cref="ListPSB"/> over the seconds since the smoke began to fade out.</summary>
    public Curve? CurveFadeOutB;

    /// <summary>Seconds from the start of the fade-out until the effect is released.</summary>
    public float RemoveTime;

    /// <summary>The curves of the current fade, for the particle systems of group A and of group B.</summary>
    Curve? curveA, curveB;

    /// <summary>The real time at which the current fade has started.</summary>
    float beginTime;
    bool isFading;

    public void FadeIn() => Begin(CurveFadeInA, CurveFadeInB);
    public void FadeOut() => Begin(CurveFadeOutA, CurveFadeOutB);

    /// <summary>During a fade, updates the emission rates of all particle systems.</summary>
    protected override void OnFrame()
    {
        if (!isFading) return;
        var time = Clock.RealTime - beginTime;
        var duration = MathF.Max(curveA?.Duration ?? 0f, curveB?.Duration ?? 0f);
        isFading = time <= duration;
        // Also set the rates when the fade has just ended, so that they reach the ends of their curves.
        Emit(ListPSA, curveA, time);
        Emit(ListPSB, curveB, time);
    }

    /// <summary>Sets the emission rate of a group of particle systems.</summary>
    /// <param name="time">Seconds since the start of the fade.</param>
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
