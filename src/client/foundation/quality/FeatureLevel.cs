namespace Trelm.Foundation;

/// <summary>How good a feature looks.</summary>
[Exposed]
public enum FeatureLevel { Off = 0, Low = 1, Middle = 2, High = 3 }
