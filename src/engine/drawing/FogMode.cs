namespace Trelm.Engine;

/// <summary>How fog grows with the distance.</summary>
public enum FogMode { Off, Linear, Exponential, ExponentialSquared }
