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

    /// <summary>Creates all armies, with their numbers of figures and their homes.</summary>
    /// <param name="own">The side of the player.</param>
    public static Army[] Armies(Ground ground, Side own) =>
    [
        new(1, own, "1st Armour", ArmyKind.Tanks, 4, At(249, 114)),
        new(2, own, "Rifles", ArmyKind.Rifles, 10, At(257, 115)),
        new(3, own, "Howitzers", ArmyKind.Howitzers, 3, At(250, 116), Officer.Noor),
        new(4, own, "Gunners", ArmyKind.FieldGuns, 2, At(255, 117)),
        new(5, own, "2nd Armour", ArmyKind.Destroyers, 3, At(258, 117)),
        new(6, own, "Rockets", ArmyKind.Rockets, 2, At(256, 119)),
        new(7, own, "Ford", ArmyKind.Depot, 1, At(248, 110)),
        new(11, Northmen, "Northmen", ArmyKind.Tanks, 3, At(249, 151), Officer.Vera),
        new(21, Red, "Red Guard", ArmyKind.Tanks, 4, At(256, 101)),
        new(22, Red, "Militia", ArmyKind.Rifles, 10, At(259, 100)),
        new(23, Red, "Raiders", ArmyKind.Rifles, 6, At(253, 101)),
        new(24, Red, "Iron Column", ArmyKind.Destroyers, 5, At(279, 102)),
        new(31, Horde, "Wild Horde", ArmyKind.Rifles, 8, At(234, 82)),
    ];

    /// <summary>Returns the number of a node on the island, which has 600 nodes in each row.</summary>
    static int At(int column, int row) => column + row * 600;
}
