namespace Trelm.Map;

/// <summary>Kind of ground on a node or on a whole map.</summary>
public enum BiomeType { Empty, Ocean, Snow, Grassland, Wasteland, Desert }
