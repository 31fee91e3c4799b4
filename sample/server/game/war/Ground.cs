using System.IO.Compression;
using System.Numerics;
using Trelm.Map;

namespace Trelm.Sample.Server.Game;

/// <summary>The land as the server knows it: what covers each node, and where the villages are.</summary>
/// <remarks>
/// Nodes are numbered row by row. The island begins at the first node of the world and has rows of the same length, so its nodes have the
/// same numbers in both.
/// </remarks>
sealed class Ground
{
    /// <summary>Distance from the centre of a node to its edges, in world units.</summary>
    public const float InnerRadius = 2.5f;

    /// <summary>Steps from the centre of a village to its outermost houses.</summary>
    public const int VillageRadius = 3;

    /// <summary>
    /// The numbers for what covers a node. Armies cannot enter closed nodes, such as water. Open land has the number 1. The file with the
    /// land contains no houses, so the constructor adds them.
    /// </summary>
    const byte Closed = 0, Wood = 2, Road = 3, Houses = 4;

    /// <summary>
    /// Additional cost of a step through houses or other armies, compared to a step on a road. A path goes around them if the detour costs
    /// less.
    /// </summary>
    const float Detour = 7f;
    const string FileName = "ground.bytes";

    readonly byte[] kinds;
    readonly HexagonMap grid;

    /// <param name="kinds">What covers each node: 0 for impassable land, 1 for open land, 2 for a wood, 3 for a road.</param>
    public Ground(int width, byte[] kinds, (int Node, int Level)[] villages)
    {
        this.kinds = kinds;
        Width = width;
        Villages = villages;
        grid.Init(new(width, kinds.Length / width), InnerRadius);
        foreach (var (node, _) in villages) Build(node, VillageRadius);
    }

    public int Width { get; }
    public int Height => kinds.Length / Width;

    /// <summary>The node and the level of each village, in the order in which the client numbers them.</summary>
    public (int Node, int Level)[] Villages { get; }

    /// <summary>Reads the land: its width and height, a byte for each node, and then the node and the level of each village.</summary>
    /// <param name="bundle">Path of the client's asset bundle with the data of the map.</param>
    public static Ground Open(string bundle)
    {
        using var archive = ZipFile.OpenRead(bundle);
        using var file = archive.Entries.First(static entry => entry.Name == FileName).Open();
        using var reader = new BinaryReader(file);
        var width = reader.ReadInt32();
        var height = reader.ReadInt32();
        var kinds = reader.ReadBytes(width * height);
        var villages = new (int, int)[reader.ReadInt32()];
        for (var i = 0; i < villages.Length; i++)
        {
            var node = reader.ReadInt32();
            var level = reader.ReadInt32();
            villages[i] = (node, level);
        }
        return new(width, kinds, villages);
    }

    public bool IsOpen(int node) => (uint)node < (uint)kinds.Length && kinds[node] != Closed;

    /// <summary>
    /// Returns true when an army can halt at the node. Its figures spread over the neighbouring nodes, so these must be passable. There is
    /// no room on bridges, beside water, or among houses.
    /// </summary>
    public bool HasRoom(int node) => Around(node, 1).All(IsOpen) && kinds[node] != Houses;

    public bool HasHouses(int node) => IsOpen(node) && kinds[node] == Houses;

    /// <summary>Covers the passable nodes within the given number of steps with houses.</summary>
    public void Build(int node, int steps)
    {
        foreach (var near in Around(node, steps))
            if (IsOpen(near)) kinds[near] = Houses;
    }

    public Vector2 PlaceOf(int node) => Hexagon.ROffsetToWorld(node % Width, node / Width, grid.transform);
    public float Distance(int from, int to) => (PlaceOf(to) - PlaceOf(from)).Length();
    public int Steps(int from, int to) => Hexagon.DistanceROffset(new(from % Width, from / Width), new(to % Width, to / Width));

    /// <summary>Returns the node itself and all nodes within the given number of steps, the nearest first.</summary>
    public IEnumerable<int> Around(int node, int steps)
    {
        var (x, y) = (node % Width, node / Width);
        if (Contains(new(x, y))) yield return node;
        for (var ring = 1; ring <= steps; ring++)
            foreach (var near in Hexagon.GetNeighbourROffsetIter(x, y, ring))
                if (Contains(near)) yield return near.X + near.Y * Width;
    }

    /// <summary>
    /// Finds the best path and returns its nodes without the first one, or null if the target can't be reached. Roads cost least and woods
    /// most. The path goes around houses where it can, and ends in front of the houses at its target.
    /// </summary>
    /// <param name="taken">Nodes that are occupied by armies. The path goes around them, too, where it can.</param>
    public List<int>? FindWay(int from, int to, HashSet<int>? taken = null)
    {
        if (!IsOpen(from) || !IsOpen(to)) return null;
        // An A* search: nodes come from the queue in the order of their cost so far, plus the least cost from there to the target. The
        // least cost is that of a straight road, where each step costs 1.
        var previous = new Dictionary<int, int> { [from] = from };
        var costs = new Dictionary<int, float> { [from] = 0f };
        var queue = new PriorityQueue<int, float>();
        queue.Enqueue(from, 0f);
        while (queue.TryDequeue(out var node, out _))
        {
            if (node == to) break;
            for (var side = 0; side < (int)Direction.Types; side++)
            {
                var neighbour = Hexagon.GetNeighbourROffset(node % Width, node / Width, side);
                var next = neighbour.X + neighbour.Y * Width;
                if (!Contains(neighbour) || kinds[next] == Closed) continue;
                var cost = costs[node] + kinds[next] switch { Road => 1f, Wood => 3f, Houses => 1f + Detour, _ => 1.6f };
                if (taken?.Contains(next) == true) cost += Detour;
                if (costs.TryGetValue(next, out var knownCost) && knownCost <= cost) continue;
                costs[next] = cost;
                previous[next] = node;
                queue.Enqueue(next, cost + Distance(next, to) / (2f * InnerRadius));
            }
        }
        if (!previous.ContainsKey(to)) return null;
        List<int> way = [];
        for (var node = to; node != from; node = previous[node]) way.Add(node);
        way.Reverse();
        // Armies halt in front of houses and not among them.
        while (way.Count > 0 && kinds[way[^1]] == Houses) way.RemoveAt(way.Count - 1);
        return way;
    }

    bool Contains(Int2 node) => (uint)node.X < (uint)Width && (uint)node.Y < (uint)Height;
}
