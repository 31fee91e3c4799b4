namespace Trelm.Foundation;

/// <summary>The quality features. Each name is also the key under which the player's settings store the feature's level.</summary>
[Exposed]
public enum FeatureType
{
    Unknown = 0, Terrain = 1, Water = 2, FogOfWar = 3, Shadow = 4, Texture = 5,
    DynamicResolution = 6, Particles = 7, FPS = 8, TankNormal = 9, Asset = 10,
}
