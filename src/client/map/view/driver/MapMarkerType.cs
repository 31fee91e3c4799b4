namespace Trelm.Map;

/// <summary>The meaning of a marker on the map: a decoration or shallow water.</summary>
public enum MapMarkerType { Foreground, Shoal }
