namespace Trelm.Map;

/// <summary>What the ground is made of.</summary>
public enum BiomeType { Empty, Ocean, Snow, Grassland, Wasteland, Desert }
