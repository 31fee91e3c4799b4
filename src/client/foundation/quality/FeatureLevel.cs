namespace Trelm.Foundation;

/// <summary>Quality level of a feature, from the lowest to the highest.</summary>
[Exposed]
public enum FeatureLevel { Off = 0, Low = 1, Middle = 2, High = 3 }
