namespace Trelm.Sample.Server.Game;

/// <summary>What a figure fires. Numbers of weapons and their pace are those of GameData/Weapons.lua.</summary>
/// <param name="Interval">Seconds between two hits.</param>
/// <param name="Clip">Hits until it reloads, which takes <paramref name="Reload"/> seconds more.</param>
/// <param name="Splash">What all figures around the target lose.</param>
sealed record Weapon(uint Id, float Range, int Damage, float Interval, int Clip = 1, float Reload = 0f, int Splash = 0);
