namespace Trelm.Sample.Server.Game;

/// <summary>A kind of army with its strength. Its <paramref name="Id"/> is the number of its record in GameData/Armies.lua.</summary>
/// <param name="Speed">World units per second.</param>
/// <param name="Power">Strength of one figure, as the client shows it.</param>
/// <param name="Ready">Seconds from the start of a fight until the army can fire.</param>
sealed record ArmyKind(uint Id, Arm Arm, int Hp, float Speed, uint Power, Weapon Weapon, float Ready = 0f)
{
    // The numbers of an army are its id, hit points, speed and power. Those of its weapon are the id, range, damage and interval.
    public static readonly ArmyKind
        Rifles = new(1, Arm.Infantry, 300, 3.4f, 420, new(1, 20f, 11, 1.6f, Clip: 5, Reload: 3f)),
        Tanks = new(2, Arm.Armour, 1400, 5f, 3100, new(3, 26f, 130, 6f, Splash: 8)),
        FieldGuns = new(3, Arm.Guns, 600, 4f, 2600, new(4, 60f, 110, 9f, Splash: 12), Ready: 5f),
        Howitzers = new(6, Arm.Guns, 700, 4f, 2900, new(4, 60f, 120, 9f, Splash: 12)),
        Destroyers = new(7, Arm.Armour, 1200, 5.5f, 2800, new(3, 27f, 140, 6f, Splash: 8)),
        Rockets = new(8, Arm.Guns, 500, 4.5f, 3300, new(5, 50f, 45, 0.7f, Clip: 8, Reload: 14f, Splash: 6)),
        // Ids above 50 are buildings: 52 stands for record 2 in GameData/Buildings.lua.
        Depot = new(52, Arm.Building, 2600, 1f, 0, new(0, 0f, 0, 1f));

    /// <summary>
    /// Returns the damage of a hit on the other kind of army. Tanks do double damage to infantry and guns to tanks, and infantry does four
    /// times its damage to buildings.
    /// </summary>
    public int DamageTo(ArmyKind target) => (Arm, target.Arm) switch
    {
        (Arm.Armour, Arm.Infantry) or (Arm.Guns, Arm.Armour) => Weapon.Damage * 2,
        (Arm.Infantry, Arm.Building) => Weapon.Damage * 4,
        _ => Weapon.Damage,
    };
}
