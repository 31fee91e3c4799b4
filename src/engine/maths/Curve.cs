namespace Trelm.Engine;

/// <summary>
/// A value that changes smoothly over time, as a cubic Hermite curve through some keys. Curves are shared by reference, so an edit changes
/// the curve for everything that uses it.
/// </summary>
public sealed class Curve
{
    readonly List<CurveKey> keys = [];

    public Curve() { }

    public Curve(params ReadOnlySpan<CurveKey> keys)
    {
        foreach (var key in keys) Add(key);
    }

    /// <summary>The continuation of the curve before its first key.</summary>
    public WrapMode PreWrap { get; set; } = WrapMode.ClampForever;

    /// <summary>The continuation of the curve after its last key.</summary>
    public WrapMode PostWrap { get; set; } = WrapMode.ClampForever;

    /// <summary>Number of keys.</summary>
    public int Count => keys.Count;

    /// <summary>The keys, sorted by time.</summary>
    public CurveKey this[int index] => keys[index];

    /// <summary>Time of the last key.</summary>
    public float Duration => keys.Count == 0 ? 0f : keys[^1].Time;

    /// <summary>Returns a curve that always has the same value.</summary>
    public static Curve Constant(float value) => new(new CurveKey(0f, value));

    /// <summary>Returns a curve of straight lines from point to point. The points have to be sorted by time.</summary>
    public static Curve Straight(params ReadOnlySpan<(float Time, float Value)> points)
    {
        var curve = new Curve();
        var slope = 0f;
        for (var i = 0; i < points.Length; i++)
        {
            var (time, value) = points[i];
            var previousSlope = slope;
            var hasLineToNext = i + 1 < points.Length && points[i + 1].Time != time;
            slope = hasLineToNext ? (points[i + 1].Value - value) / (points[i + 1].Time - time) : 0f;
            curve.Add(new(time, value, previousSlope, slope));
        }
        return curve;
    }

    /// <summary>Returns a curve from one value to another that begins and ends flat.</summary>
    public static Curve EaseInOut(float startTime, float startValue, float endTime, float endValue) =>
        new(new CurveKey(startTime, startValue), new CurveKey(endTime, endValue));

    /// <summary>Inserts a key and returns its index. The new key replaces an existing one with the same time.</summary>
    public int Add(CurveKey key)
    {
        var index = keys.Count;
        while (index > 0 && keys[index - 1].Time >= key.Time) index--;
        if (index < keys.Count && keys[index].Time == key.Time) keys[index] = key;
        else keys.Insert(index, key);
        return index;
    }

    public void RemoveAt(int index) => keys.RemoveAt(index);
    public void Clear() => keys.Clear();

    /// <summary>Returns the value of the curve at a time, or 0 when the curve has no keys.</summary>
    public float Evaluate(float time)
    {
        if (keys.Count == 0) return 0f;
        float start = keys[0].Time, end = keys[^1].Time;
        if (time < start) time = Wrap(time, start, end, PreWrap);
        else if (time > end) time = Wrap(time, start, end, PostWrap);
        if (time <= start) return keys[0].Value;
        if (time >= end) return keys[^1].Value;

        // Find the two keys around the time with a binary search.
        int low = 0, high = keys.Count - 1;
        while (high - low > 1)
        {
            var middle = (low + high) / 2;
            if (keys[middle].Time <= time) low = middle;
            else high = middle;
        }
        return Hermite(keys[low], keys[high], time);
    }

    /// <summary>Returns the value at a time between two keys, from their values and slopes.</summary>
    static float Hermite(in CurveKey a, in CurveKey b, float time)
    {
        // An infinite slope marks a step: the curve keeps its value until the next key.
        if (float.IsInfinity(a.OutTangent) || float.IsInfinity(b.InTangent)) return a.Value;
        var span = b.Time - a.Time;
        // The four factors are the usual cubic Hermite polynomials. The slopes are per second, so they are multiplied by the length of the
        // part.
        float t = (time - a.Time) / span, t2 = t * t, t3 = t2 * t;
        return (2f * t3 - 3f * t2 + 1f) * a.Value + (t3 - 2f * t2 + t) * span * a.OutTangent
            + (3f * t2 - 2f * t3) * b.Value + (t3 - t2) * span * b.InTangent;
    }

    /// <summary>
    /// Converts a time before the first or after the last key to the time within the curve that is shown instead, if the curve repeats.
    /// </summary>
    static float Wrap(float time, float start, float end, WrapMode mode)
    {
        var length = end - start;
        if (length <= 0f) return start;
        return mode switch
        {
            WrapMode.Loop => start + Maths.Repeat(time - start, length),
            // Run forwards through the curve and then backwards, again and again.
            WrapMode.PingPong => start + length - MathF.Abs(Maths.Repeat(time - start, length * 2f) - length),
            // A curve that does not repeat keeps its first or last value.
            _ => time,
        };
    }
}
