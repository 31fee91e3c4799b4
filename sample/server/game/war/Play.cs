namespace Trelm.Sample.Server.Game;

/// <summary>What happens on the island, second by second, while nobody orders anything else.</summary>
static class Play
{
    /// <summary>Then it begins anew.</summary>
    public const float Length = 240f;

    /// <param name="Army">Whom the scene leads.</param>
    public sealed record Scene(float Time, uint Army, Action<War, Army> Order);

    public static readonly Scene[] Scenes =
    [
        // the city's troops roll out, and meet the enemy at the river
        March(0f, 1, 250, 111), March(1f, 2, 252, 110),
        Storm(7f, 22, Theatre.Harrow), Storm(7f, 21, Theatre.Harrow),
        Attack(12f, 1, 21), Attack(14f, 2, 22),
        Attack(48f, 4, 22), Attack(50f, 3, 22),
        new(70f, 2, static (war, army) => war.DigIn(army)), Attack(72f, 23, 2),
        March(80f, 11, 249, 122), Attack(95f, 11, 21),
        // the enemy gives way here, and comes back elsewhere
        Storm(108f, 24, Theatre.Harrow),
        new(115f, 21, static (war, army) => war.Retreat(army)), new(115f, 22, static (war, army) => war.Retreat(army)), new(115f, 23, static (war, army) => war.Retreat(army)),
        new(120f, 1, static (war, army) => war.Take(war.VillageOf(Theatre.Stonebury)!, army.Side)),
        Attack(144f, 5, 24), Attack(144f, 6, 24), Attack(146f, 1, 24),
        new(165f, 24, static (war, army) => war.Retreat(army)), Storm(167f, 5, Theatre.Harrow),
        // a scout looks beyond the enemy's city
        new(180f, 5, static (war, _) => war.Scout(war.VillageOf(Theatre.Fenwick)!)),
        .. ((uint[])[1, 2, 3, 4, 5, 6, 11, 21, 22, 23, 24]).Select(static army => new Scene(205f, army, static (war, army) => war.Retreat(army))),
    ];

    static Scene March(float time, uint army, int column, int row) => new(time, army, (war, army) => war.March(army, column + row * war.Ground.Width));
    static Scene Attack(float time, uint army, uint target) => new(time, army, (war, army) =>
    {
        if (war.ArmyOf(target) is { } foe) war.Attack(army, foe);
    });
    static Scene Storm(float time, uint army, uint village) => new(time, army, (war, army) => war.Storm(army, war.VillageOf(village)!));
}
