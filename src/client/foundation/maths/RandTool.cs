namespace Trelm.Foundation;

/// <summary>The random numbers of the gameplay: poses, hits, spread, places in a formation. No two runs are alike, unless they are seeded.</summary>
public static class RandTool
{
    const int Fractions = 10001;

    static Random m_rand = new();

    public static void Seed(int seed) => m_rand = new(seed);

    /// <summary>An integer from 0 to below n.</summary>
    public static int RandNext(int n)
    {
        // of three draws the last one counts
        m_rand.Next(n);
        m_rand.Next(n);
        return m_rand.Next(n);
    }

    /// <summary>Even a probability of 0 comes true once in 10001 times.</summary>
    public static bool IsCatchProbability(float p) => p >= 1f || Fraction() <= p;

    /// <summary>Both ends can occur.</summary>
    public static float RandRangeFloat(float min, float max)
    {
        var t = Fraction();
        return t * max + (1f - t) * min;
    }

    /// <summary>Between two positive bounds, as often below their geometric mean as above it.</summary>
    public static float RandExpDistRangeFloat(float min, float max) =>
        (float)Math.Exp(RandRangeFloat((float)Math.Log(min), (float)Math.Log(max)));

    /// <summary>A whole step above min; a strength above 1 prefers values near it.</summary>
    public static float RandPreferenceFloat(float min, float max, float strength) =>
        (float)(Math.Floor((max - min) * Math.Pow(RandRangeFloat(0f, 1f), strength)) + min);

    /// <summary>0 to 1 in steps of a ten-thousandth.</summary>
    static float Fraction() => RandNext(Fractions) / 10000f;
}
