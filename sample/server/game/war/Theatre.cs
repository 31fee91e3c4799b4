namespace Trelm.Sample.Server.Game;

/// <summary>The villages and armies at the start of the war. The constants are the numbers of the villages on the island.</summary>
static class Theatre
{
    public const uint Alderford = 201, Harrow = 294, Greywick = 254, Stonebury = 47, Fenwick = 243, Oxcombe = 24;

    static readonly Dictionary<uint, string> names = new()
    {
        [Alderford] = "Alderford",
        [Harrow] = "Harrow",
        [Greywick] = "Greywick",
        [Stonebury] = "Stonebury",
        [Fenwick] = "Fenwick",
        [Oxcombe] = "Oxcombe",
    };

    static readonly string[] nameStarts =
    [
        "Ash", "Birch", "Black", "Brook", "Cold", "East", "Elm", "Fern", "Gold", "Hazel", "High",
        "King", "Long", "Mill", "North", "Oak", "Raven", "Salt", "Thorn", "West", "Wolf",
    ];

    static readonly string[] nameEnds =
    [
        "bridge", "bury", "cliff", "combe", "dale", "field", "ford", "gate", "ham",
        "hill", "holt", "ley", "mere", "stead", "ton", "wick", "wood",
    ];

    public static readonly Side Red = new(2, "Red Guard", Side.Enemy, 0xC2452D);
    public static readonly Side Northmen = new(3, "Northmen", Side.Ally, 0x4C8DB0);
    public static readonly Side Horde = new(4, "Wild Horde", Side.Neutral, 0xD8D2BE);

    /// <summary>The numbers of the villages that each side owns at the start. The first one is the side's city.</summary>
    static readonly Dictionary<Side, uint[]> land = new() { [Red] = [Fenwick, Oxcombe, 33, 19], [Northmen] = [25, 116] };

    /// <summary>Creates the villages of the map with their owners at the start of the war.</summary>
    /// <param name="own">The side of the player.</param>
    public static Village[] Villages(Ground ground, Side own) => [.. ground.Villages.Select((found, i) =>
    {
        var id = (uint)i + 1;
        var isOwn = id is Alderford or Harrow or Greywick;
        return new Village(id, found.Node, found.Level, NameOf(id))
        {
            Owner = isOwn ? own : land.FirstOrDefault(side => side.Value.Contains(id)).Key,
            IsBase = id == Alderford || land.Values.Any(villages => villages[0] == id),
        };
    })];

    /// <summary>
    /// Returns the name of a village. Most names are put together from two lists. Their lengths, 21 and 17, have no common divisor, so no
    /// name repeats among 357 villages.
    /// </summary>
    static string NameOf(uint id) => names.GetValueOrDefault(id) ?? nameStarts[id % nameStarts.Length] + nameEnds[id % nameEnds.Length];

    /// <summary>Creates all armies. Each line ends with the number of figures, the home, and the officer if there is one.</summary>
    /// <param name="own">The side of the player.</param>
    public static Army[] Armies(Ground ground, Side own) =>
    [
        new(ArmyId.FirstArmour, own, "1st Armour", ArmyKind.Tanks, 4, At(249, 114)),
        new(ArmyId.Rifles, own, "Rifles", ArmyKind.Rifles, 10, At(257, 115)),
        new(ArmyId.Howitzers, own, "Howitzers", ArmyKind.Howitzers, 3, At(250, 116), Officer.Noor),
        new(ArmyId.Gunners, own, "Gunners", ArmyKind.FieldGuns, 2, At(255, 117)),
        new(ArmyId.SecondArmour, own, "2nd Armour", ArmyKind.Destroyers, 3, At(258, 117)),
        new(ArmyId.Rockets, own, "Rockets", ArmyKind.Rockets, 2, At(256, 119)),
        new(ArmyId.Depot, own, "Ford", ArmyKind.Depot, 1, At(248, 110)),
        new(ArmyId.Northmen, Northmen, "Northmen", ArmyKind.Tanks, 3, At(249, 151), Officer.Vera),
        new(ArmyId.RedGuard, Red, "Red Guard", ArmyKind.Tanks, 4, At(256, 101)),
        new(ArmyId.Militia, Red, "Militia", ArmyKind.Rifles, 10, At(259, 100)),
        new(ArmyId.Raiders, Red, "Raiders", ArmyKind.Rifles, 6, At(253, 101)),
        new(ArmyId.IronColumn, Red, "Iron Column", ArmyKind.Destroyers, 5, At(279, 102)),
        new(ArmyId.WildHorde, Horde, "Wild Horde", ArmyKind.Rifles, 8, At(234, 82)),
    ];

    /// <summary>Returns the number of a node on the island, which has 600 nodes in each row.</summary>
    static int At(int column, int row) => column + row * 600;
}
