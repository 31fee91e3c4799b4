namespace Trelm.Map;

/// <summary>What a marker on the map stands for: a decoration or shallow water.</summary>
public enum MapMarkerType { Foreground, Shoal }
