namespace Trelm.Map;

/// <summary>The levels of the two cities that a line joins.</summary>
[Flags]
public enum CityLineLayer { None, Layer11 = 1, Layer12 = 2, Layer22 = 4, Layer23 = 8, Layer33 = 16, Layer34 = 32, Layer44 = 64 }
