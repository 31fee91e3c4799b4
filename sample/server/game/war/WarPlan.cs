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

    /// <summary>
    /// All orders, sorted by time. The numbers of an order are its time, the army, and the target: a village, another army, or the column
    /// and the row of a node.
    /// </summary>
    public static readonly PlannedOrder[] Orders = Sorted(
    [
        // The enemy attacks a village near the player's city, and is driven off before the village falls.
        Storm(1f, 24, Theatre.Harrow), Attack(8f, 5, 24), Retreat(38f, 24), Retreat(42f, 5),
        // The armies of the player's city march out and meet the enemy at the river.
        March(2f, 1, 250, 112), March(2f, 2, 257, 112),
        Storm(6f, 22, Theatre.Harrow), Attack(6f, 21, 1), Attack(21f, 23, 7),
        Attack(48f, 4, 22), Attack(50f, 3, 22),
        Lead(70f, 2, static (war, army) => war.DigIn(army)), Attack(72f, 23, 2),
        March(40f, 11, 249, 122), Attack(84f, 11, 21),
        Lead(77f, 11, static (war, army) => war.Strike(army)), Lead(81f, 3, static (war, army) => war.Heal(army)),
        // Army 1 goes home, and trenches appear at the front. Army 24 attacks the same village as at the beginning once more.
        Retreat(102f, 1),
        new(100f, static war => war.Entrench(90)), Storm(108f, 24, Theatre.Harrow),
        // The enemies at the river have lost and retreat. A village joins the player.
        Retreat(115f, 21), Retreat(115f, 22), Retreat(115f, 23),
        new(120f, static war => war.SetOwner(war.VillageOf(Theatre.Stonebury)!, war.Own)),
        // Two armies of the player drive army 24 off, and one of them goes on to take the village back.
        Attack(144f, 5, 24), Attack(144f, 6, 24),
        Retreat(165f, 24), Storm(167f, 5, Theatre.Harrow),
        // A scout uncovers the land around the enemy's city.
        new(180f, static war => war.Scout(war.VillageOf(Theatre.Fenwick)!)),
        // All armies go home before the plan starts again.
        .. ((uint[])[1, 2, 3, 4, 5, 6, 11, 21, 22, 23, 24]).Select(static id => Retreat(205f, id)),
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
