namespace Trelm.Map;

/// <summary>A marker on the map.</summary>
/// <param name="coord">The node on which the marker stands.</param>
/// <param name="angle">Rotation of the marker in degrees.</param>
public readonly record struct MarkerData(Int2 coord, int id, int angle, MapMarkerType type);
