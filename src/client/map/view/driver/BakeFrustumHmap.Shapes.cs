namespace Trelm.Map;

// Selects the picture with which a coastal node is drawn, and how many times this picture is rotated clockwise by 60 degrees. Both depend
// on the six neighbours of the node. A pattern such as "LL.S.." describes them with one symbol each, clockwise from the north-east.
public sealed partial class BakeFrustumHmap
{
    /// <summary>
    /// The symbols that stand for a neighbour in the patterns below: L for land or the coast, S for shallow water, and a dot for anything
    /// else. The index of a symbol is the digit that stands for it in a key.
    /// </summary>
    const string Symbols = ".LS";

    /// <summary>
    /// Pictures for nodes of the coast. Each entry has the pattern of the six neighbours, clockwise from the north-east, the index of a
    /// picture, and how many times the picture is rotated by 60 degrees.
    /// </summary>
    /// <remarks>
    /// In a pattern, L is land, S is shallow water and a dot is anything else. If two patterns become equal by rotation, the one that is
    /// listed first counts.
    /// </remarks>
    internal static readonly Dictionary<int, (int Tile, int Turns)> coastlineShapes = AllRotationsOf(keyBase: 3,
        ("L.....", 16, 0), ("L...S.", 16, 0), ("L..S..", 16, 0), ("L.S...", 16, 0), ("L.SSS.", 0, 0), ("L..SS.", 10, 0),
        ("L.SS..", 11, 0), ("L.S.S.", 16, 0), ("LL.SS.", 1, 0), ("LL....", 17, 0), ("LL..S.", 17, 0), ("LL.S..", 17, 0),
        ("L.L...", 2, 0), ("L.L.S.", 2, 0), ("L..L..", 3, 0), ("LLL...", 2, 0), ("LLL.S.", 2, 0), ("LL.L..", 8, 0),
        ("LL..L.", 8, -2), ("L.L.L.", 9, 0), ("LLLL..", 8, 0), ("LLL.L.", 9, 0), ("LL.LL.", 9, 0), ("LLLLL.", 9, 0));

    /// <summary>
    /// Pictures for nodes of shallow water. Each entry has the pattern of the six neighbours, clockwise from the north-east, the index of a
    /// picture, and how many times the picture is rotated by 60 degrees.
    /// </summary>
    /// <remarks>In a pattern, L is a node of the coast and a dot is anything else.</remarks>
    internal static readonly Dictionary<int, (int Tile, int Turns)> shallowShapes = AllRotationsOf(keyBase: 2,
        ("LLLLLL", 9, 0), ("L.....", 18, 0), ("LL....", 19, 0), ("L.L...", 12, 0), ("L..L..", 13, 0), ("LLL...", 14, 0),
        ("LL.L..", 15, 0), ("LL..L.", 4, 0), ("L.L.L.", 9, 0), ("LLLL..", 1, 1), ("LLL.L.", 7, 0), ("LL.LL.", 6, 0), ("LLLLL.", 2, 1));

    /// <summary>
    /// Rotates each pattern to all six directions, and returns for each result the index of the picture and how many times the picture is
    /// rotated by 60 degrees. <see cref="GetNeighbourKey"/> calculates the key of the dictionary from the neighbours of a node.
    /// </summary>
    /// <param name="keyBase">Number of different symbols in the patterns. The key has one digit of this base for each neighbour.</param>
    /// <param name="rows">
    /// The patterns, such as "LL....", with one symbol for each neighbour of a node. Tile is the index of the picture for a pattern, and
    /// Turns says how many times this picture has to be rotated to fit the pattern as it is written.
    /// </param>
    static Dictionary<int, (int, int)> AllRotationsOf(int keyBase, params ReadOnlySpan<(string Pattern, int Tile, int Turns)> rows)
    {
        var shapes = new Dictionary<int, (int, int)>();
        foreach (var (pattern, tile, turns) in rows)
            for (var rotation = 0; rotation < Hexagon.DirectionCount; rotation++)
            {
                var key = 0;
                for (var side = 0; side < Hexagon.DirectionCount; side++)
                {
                    // A rotation moves each symbol of the pattern to a later side.
                    var symbol = pattern[(side - rotation + Hexagon.DirectionCount) % Hexagon.DirectionCount];
                    // Append the digit of the symbol to the key.
                    key = key * keyBase + Symbols.IndexOf(symbol);
                }
                // If an earlier pattern has the same key, keep its entry.
                shapes.TryAdd(key, (tile, (turns + rotation) % Hexagon.DirectionCount));
            }
        return shapes;
    }

    /// <summary>
    /// Returns the key of a node in <see cref="coastlineShapes"/>. Each neighbour is one digit: 1 for land, 2 for shallow water, otherwise
    /// 0.
    /// </summary>
    static int CoastlineKey(SectorManagerRuntime map, Int2 node) =>
        GetNeighbourKey(map, node, keyBase: 3, static neighbour => neighbour.isLand ? 1 : neighbour.isShallow ? 2 : 0);

    /// <summary>Returns the key of a node in <see cref="shallowShapes"/>. Each neighbour is one digit: 1 for coast, otherwise 0.</summary>
    static int ShallowKey(SectorManagerRuntime map, Int2 node) =>
        GetNeighbourKey(map, node, keyBase: 2, static neighbour => neighbour.isCoastline ? 1 : 0);

    /// <summary>
    /// Describes the six neighbours of a node by a single number: each neighbour is one digit, clockwise from the north-east.
    /// </summary>
    /// <param name="keyBase">Number of different digits.</param>
    /// <param name="getDigit">Returns the digit for a neighbour. Nodes outside of the map have the digit 0.</param>
    static int GetNeighbourKey(SectorManagerRuntime map, Int2 node, int keyBase, Func<MapNode, int> getDigit)
    {
        var key = 0;
        for (var dir = 0; dir < Hexagon.DirectionCount; dir++)
        {
            var (x, y) = Hexagon.GetNeighbourROffset(node.X, node.Y, dir);
            var neighbour = map.GetNode(x, y);
            key = key * keyBase + (neighbour.isValid ? getDigit(neighbour) : 0);
        }
        return key;
    }
}
