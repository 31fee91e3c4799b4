namespace Trelm.Foundation;

/// <summary>A feature's value at each level, and the one when it is off.</summary>
struct LevelTable<T>(T low, T middle, T high, T off)
{
    public readonly T this[FeatureLevel level] => level switch
    {
        FeatureLevel.Low => low,
        FeatureLevel.Middle => middle,
        FeatureLevel.High => high,
        _ => off,
    };

    public void Set(T newLow, T newMiddle, T newHigh) => (low, middle, high) = (newLow, newMiddle, newHigh);
}
