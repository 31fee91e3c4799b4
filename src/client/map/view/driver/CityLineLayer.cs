namespace Trelm.Map;

/// <summary>
/// The levels of the two cities that a line connects. Layer12, for example, is a line between a city of level 1 and one of level 2.
/// </summary>
[Flags]
public enum CityLineLayer { None, Layer11 = 1, Layer12 = 2, Layer22 = 4, Layer23 = 8, Layer33 = 16, Layer34 = 32, Layer44 = 64 }
