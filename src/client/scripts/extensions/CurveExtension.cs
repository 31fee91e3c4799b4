namespace Trelm.Scripts;

/// <summary>Scripts read curves and edit them in place: whoever else reads one sees it.</summary>
public static class CurveExtension
{
    [Exposed] public static float GetValue(this Curve curve, float time) => curve.Evaluate(time);

    /// <summary>How many keys there are.</summary>
    [Exposed] public static int GetCount(this Curve curve) => curve.Count;

    /// <summary>The time of the last key.</summary>
    [Exposed] public static float GetDuration(this Curve curve) => curve.Duration;

    /// <summary>Replaces a key at the same time. Gives its place among the keys, which count from 0.</summary>
    /// <param name="inTangent">The slope before it, and after it.</param>
    [Exposed]
    public static int AddKey(this Curve curve, float time, float value, float inTangent = 0f, float outTangent = 0f) =>
        curve.Add(new(time, value, inTangent, outTangent));

    [Exposed] public static void RemoveKey(this Curve curve, int index) => curve.RemoveAt(index);
}
