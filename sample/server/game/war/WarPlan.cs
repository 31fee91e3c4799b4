using static Trelm.Sample.Server.Game.ArmyId;

namespace Trelm.Sample.Server.Game;

/// <summary>
/// The war plan: orders that the armies get at fixed times. An army that follows an order of the player is left out.
/// </summary>
static class WarPlan
{
    /// <summary>Seconds after which the plan starts again from the beginning.</summary>
    public const float Length = 240f;

    /// <summary>An order of the plan, with the seconds from the start of the plan until it is given.</summary>
    public sealed record PlannedOrder(float Time, Action<War> Give);

    /// <summary>All armies that march.</summary>
    /// <remarks>This field has to stay above <see cref="Orders"/>, which uses it when the class is initialised.</remarks>
    static readonly uint[] armiesToSendHome =
        [FirstArmour, Rifles, Howitzers, Gunners, SecondArmour, Rockets, Northmen, RedGuard, Militia, Raiders, IronColumn];

    /// <summary>
    /// All orders, sorted by time. An order consists of its time, the army, and the target: a village, another army, or the column and the
    /// row of a node.
    /// </summary>
    public static readonly PlannedOrder[] Orders = Sorted(
    [
        // The enemy attacks a village near the player's city, and is driven off before the village falls.
        Storm(1f, IronColumn, Theatre.Harrow), Attack(8f, SecondArmour, IronColumn), Retreat(38f, IronColumn), Retreat(42f, SecondArmour),
        // The armies of the player's city march out and meet the enemy at the river.
        March(2f, FirstArmour, 250, 112), March(2f, Rifles, 257, 112),
        Storm(6f, Militia, Theatre.Harrow), Attack(6f, RedGuard, FirstArmour), Attack(21f, Raiders, Depot),
        Attack(48f, Gunners, Militia), Attack(50f, Howitzers, Militia),
        Lead(70f, Rifles, static (war, army) => war.DigIn(army)), Attack(72f, Raiders, Rifles),
        March(40f, Northmen, 249, 122), Attack(84f, Northmen, RedGuard),
        Lead(77f, Northmen, static (war, army) => war.Strike(army)), Lead(81f, Howitzers, static (war, army) => war.Heal(army)),
        // The first tanks go home, and trenches appear at the front. The Iron Column attacks the same village as at the beginning once
        // more.
        Retreat(102f, FirstArmour),
        new(100f, static war => war.Entrench(90)), Storm(108f, IronColumn, Theatre.Harrow),
        // The enemies at the river have lost and retreat. A village joins the player.
        Retreat(115f, RedGuard), Retreat(115f, Militia), Retreat(115f, Raiders),
        new(120f, static war => war.SetOwner(war.VillageOf(Theatre.Stonebury)!, war.Own)),
        // Two armies of the player drive the Iron Column off, and one of them goes on to take the village back.
        Attack(144f, SecondArmour, IronColumn), Attack(144f, Rockets, IronColumn),
        Retreat(165f, IronColumn), Storm(167f, SecondArmour, Theatre.Harrow),
        // A scout uncovers the land around the enemy's city.
        new(180f, static war => war.Scout(war.VillageOf(Theatre.Fenwick)!)),
        // All armies go home before the plan starts again.
        .. armiesToSendHome.Select(static id => Retreat(205f, id)),
    ]);

    static PlannedOrder[] Sorted(PlannedOrder[] orders) => [.. orders.OrderBy(static order => order.Time)];

    /// <summary>Creates an order for an army. It is skipped while the army is destroyed or follows an order of the player.</summary>
    static PlannedOrder Lead(float time, uint army, Action<War, Army> order) => new(time, war =>
    {
        if (war.ArmyOf(army) is { OrderTimeLeft: <= 0f } found) order(war, found);
    });

    static PlannedOrder March(float time, uint army, int column, int row) =>
        Lead(time, army, (war, army) => war.March(army, column + row * war.Ground.Width));

    static PlannedOrder Attack(float time, uint army, uint target) => Lead(time, army, (war, army) =>
    {
        if (war.ArmyOf(target) is { } foe) war.Attack(army, foe);
    });

    static PlannedOrder Storm(float time, uint army, uint village) =>
        Lead(time, army, (war, army) => war.Storm(army, war.VillageOf(village)!));

    static PlannedOrder Retreat(float time, uint army) => Lead(time, army, static (war, army) => war.Retreat(army));
}
