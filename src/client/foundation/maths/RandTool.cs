namespace Trelm.Foundation;

/// <summary>
/// Random numbers for the gameplay, such as poses, hits, spread and positions in a formation. They are different in every run, unless
/// <see cref="Seed"/> is called.
/// </summary>
public static class RandTool
{
    /// <summary>Number of different values between 0 and 1, including both, that <see cref="Fraction"/> can return.</summary>
    const int Fractions = 10001;

    static Random m_rand = new();

    public static void Seed(int seed) => m_rand = new(seed);

    /// <summary>Returns an integer from 0 up to, but not including, n.</summary>
    public static int RandNext(int n)
    {
        // A single draw would be as random as the third one. But with fewer draws, the same seed would give other numbers than before.
        m_rand.Next(n);
        m_rand.Next(n);
        return m_rand.Next(n);
    }

    /// <summary>
    /// Returns true with the given probability, from 0 to 1. Even with a probability of 0, one of 10001 calls returns true.
    /// </summary>
    public static bool IsCatchProbability(float p) => p >= 1f || Fraction() <= p;

    /// <summary>Returns a number between two bounds. The bounds themselves are possible too.</summary>
    public static float RandRangeFloat(float min, float max)
    {
        var t = Fraction();
        return t * max + (1f - t) * min;
    }

    /// <summary>
    /// Returns a number between two positive bounds, evenly distributed on a logarithmic scale: from 1 to 100, half of the results are
    /// below 10.
    /// </summary>
    public static float RandExpDistRangeFloat(float min, float max) =>
        (float)Math.Exp(RandRangeFloat((float)Math.Log(min), (float)Math.Log(max)));

    /// <summary>Returns min plus a random whole number. A strength above 1 makes results close to min more likely.</summary>
    public static float RandPreferenceFloat(float min, float max, float strength) =>
        (float)(Math.Floor((max - min) * Math.Pow(RandRangeFloat(0f, 1f), strength)) + min);

    /// <summary>Returns a number from 0 to 1, in steps of 0.0001.</summary>
    static float Fraction() => RandNext(Fractions) / 10000f;
}
