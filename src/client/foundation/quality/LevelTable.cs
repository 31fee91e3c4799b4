namespace Trelm.Foundation;

/// <summary>
/// Holds one value for each quality level of a feature, such as the distance of its shadows. The value for Off cannot be changed later.
/// </summary>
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
