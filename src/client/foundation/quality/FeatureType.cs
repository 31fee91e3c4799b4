namespace Trelm.Foundation;

/// <summary>The parts of quality that are set on their own; each name is also the key of its stored level.</summary>
[Exposed]
public enum FeatureType
{
    Unknown = 0, Terrain = 1, Water = 2, FogOfWar = 3, Shadow = 4, Texture = 5,
    DynamicResolution = 6, Particles = 7, FPS = 8, TankNormal = 9, Asset = 10,
}
