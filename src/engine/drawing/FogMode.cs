namespace Trelm.Engine;

/// <summary>How the fog becomes denser with the distance from the camera.</summary>
public enum FogMode { Off, Linear, Exponential, ExponentialSquared }
