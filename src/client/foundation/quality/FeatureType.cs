namespace Trelm.Foundation;

/// <summary>The features whose quality can be set. The settings store the level of each feature under its name.</summary>
[Exposed]
public enum FeatureType
{
    Unknown = 0, Terrain = 1, Water = 2, FogOfWar = 3, Shadow = 4, Texture = 5,
    DynamicResolution = 6, Particles = 7, FPS = 8, TankNormal = 9, Asset = 10,
}
