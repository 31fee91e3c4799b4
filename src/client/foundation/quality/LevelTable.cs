namespace Trelm.Foundation;

/// <summary>Holds the value of a feature for each quality level, including Off.</summary>
struct LevelTable<T>(T low, T middle, T high, T off)
{
    public readonly T this[FeatureLevel level] => level switch
    {
        FeatureLevel.Low => low,
        FeatureLevel.Middle => middle,
        FeatureLevel.High => high,
        _ => off,
    };

    public void Set(T newLow, T newMiddle, T newHigh)
    {
        low = newLow;
        middle = newMiddle;
        high = newHigh;
    }
}
