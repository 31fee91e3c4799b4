namespace Trelm.Sample.Server.Game;

/// <summary>The ids of the armies in the war. The player's armies come first, then those of allies, enemies and nobody.</summary>
static class ArmyId
{
    public const uint
        FirstArmour = 1,
        Rifles = 2,
        Howitzers = 3,
        Gunners = 4,
        SecondArmour = 5,
        Rockets = 6,
        Depot = 7,
        Northmen = 11,
        RedGuard = 21,
        Militia = 22,
        Raiders = 23,
        IronColumn = 24,
        WildHorde = 31;
}
