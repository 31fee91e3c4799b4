namespace Trelm.Map;

/// <summary>A sign on the map.</summary>
/// <param name="coord">Its node.</param>
/// <param name="angle">In degrees.</param>
public readonly record struct MarkerData(Int2 coord, int id, int angle, MapMarkerType type);
