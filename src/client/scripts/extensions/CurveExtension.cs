namespace Trelm.Scripts;

/// <summary>Lets scripts read and change curves. A change affects everything else that uses the same curve.</summary>
public static class CurveExtension
{
    [Exposed] public static float GetValue(this Curve curve, float time) => curve.Evaluate(time);

    /// <summary>The number of keys.</summary>
    [Exposed] public static int GetCount(this Curve curve) => curve.Count;

    /// <summary>The time of the last key.</summary>
    [Exposed] public static float GetDuration(this Curve curve) => curve.Duration;

    /// <summary>Adds a key, or replaces the one at the same time. Returns its index, starting at 0.</summary>
    /// <param name="inTangent">Slope of the curve directly before the key.</param>
    /// <param name="outTangent">Slope of the curve directly after the key.</param>
    [Exposed]
    public static int AddKey(this Curve curve, float time, float value, float inTangent = 0f, float outTangent = 0f) =>
        curve.Add(new(time, value, inTangent, outTangent));

    [Exposed] public static void RemoveKey(this Curve curve, int index) => curve.RemoveAt(index);
}
