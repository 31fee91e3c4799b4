namespace Trelm.Sample.Server.Game;

/// <summary>A kind of army with its strength. Its <paramref name="Id"/> is the number of its record in GameData/Armies.lua.</summary>
/// <param name="Speed">
/// Speed of marches in the war, in world units per second. The client is told how long each march takes, and moves the figures
/// accordingly.
/// </param>
/// <param name="Power">Strength of one figure, as the client shows it.</param>
/// <param name="Ready">Seconds from the start of a fight until the army can fire.</param>
sealed record ArmyKind(uint Id, Arm Arm, int Hp, float Speed, uint Power, Weapon Weapon, float Ready = 0f)
{
    public static readonly ArmyKind
        Rifles = new(
            Id: 1, Arm.Infantry, Hp: 300, Speed: 3.4f, Power: 420,
            new(Id: 1, Range: 20f, Damage: 11, Interval: 1.6f, Clip: 5, Reload: 3f)),
        Tanks = new(
            Id: 2, Arm.Armour, Hp: 1400, Speed: 5f, Power: 3100,
            new(Id: 3, Range: 26f, Damage: 130, Interval: 6f, Splash: 8)),
        FieldGuns = new(
            Id: 3, Arm.Guns, Hp: 600, Speed: 4f, Power: 2600,
            new(Id: 4, Range: 60f, Damage: 110, Interval: 9f, Splash: 12), Ready: 5f),
        Howitzers = new(
            Id: 6, Arm.Guns, Hp: 700, Speed: 4f, Power: 2900,
            new(Id: 4, Range: 60f, Damage: 120, Interval: 9f, Splash: 12)),
        Destroyers = new(
            Id: 7, Arm.Armour, Hp: 1200, Speed: 5.5f, Power: 2800,
            new(Id: 3, Range: 27f, Damage: 140, Interval: 6f, Splash: 8)),
        Rockets = new(
            Id: 8, Arm.Guns, Hp: 500, Speed: 4.5f, Power: 3300,
            new(Id: 5, Range: 50f, Damage: 45, Interval: 0.7f, Clip: 8, Reload: 14f, Splash: 6)),
        // Ids above 50 are buildings: 52 stands for record 2 in GameData/Buildings.lua.
        Depot = new(Id: 52, Arm.Building, Hp: 2600, Speed: 1f, Power: 0, new(Id: 0, Range: 0f, Damage: 0, Interval: 1f));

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
