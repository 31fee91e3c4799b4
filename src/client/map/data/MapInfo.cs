namespace Trelm.Map;

/// <summary>What a city's map says of itself. So far its ground.</summary>
public sealed class MapInfo : EngineObject
{
    public BiomeType biomeType = BiomeType.Grassland;
}
