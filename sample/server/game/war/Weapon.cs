namespace Trelm.Sample.Server.Game;

/// <summary>The weapon of a figure. Its id and its times are the same as in GameData/Weapons.lua.</summary>
/// <param name="Range">Greatest distance to the target, in world units.</param>
/// <param name="Interval">Seconds between two hits.</param>
/// <param name="Clip">Number of hits before the weapon has to reload.</param>
/// <param name="Reload">Seconds that reloading takes, in addition to the interval.</param>
/// <param name="Splash">Hit points that each figure of the target army loses with every hit.</param>
sealed record Weapon(uint Id, float Range, int Damage, float Interval, int Clip = 1, float Reload = 0f, int Splash = 0);
