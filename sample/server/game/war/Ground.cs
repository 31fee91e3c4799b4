using System.IO.Compression;
using System.Numerics;
using Trelm.Map;

namespace Trelm.Sample.Server.Game;

/// <summary>The land as the server knows it: how one gets over each node, and where the villages are.</summary>
/// <remarks>Nodes count row by row. The island begins at the first node of the world, so its nodes have the same numbers there.</remarks>
sealed class Ground
{
    /// <summary>From the middle of a node to its edges.</summary>
    public const float InnerRadius = 2.5f;

    /// <summary>Steps from the middle of a village to its outermost houses.</summary>
    public const int VillageRadius = 3;

    const byte Closed = 0, Wood = 2, Road = 3, Houses = 4;

    /// <summary>What one step through houses or troops costs more than one on a road: so long a way around is taken.</summary>
    const float Detour = 7f;
    const string FileName = "ground.bytes";

    readonly byte[] kinds;
    readonly HexagonMap grid;

    /// <param name="kinds">For each node 0 closed, 1 open, 2 wood, 3 road.</param>
    public Ground(int width, byte[] kinds, (int Node, int Level)[] villages)
    {
        (Width, this.kinds, Villages) = (width, kinds, villages);
        grid.Init(new(width, kinds.Length / width), InnerRadius);
        foreach (var (node, _) in villages) Build(node, VillageRadius);
    }

    public int Width { get; }
    public int Height => kinds.Length / Width;

    /// <summary>In the order in which the client counts them.</summary>
    public (int Node, int Level)[] Villages { get; }

    /// <param name="bundle">The client's own bundle with the data of the map.</param>
    public static Ground Open(string bundle)
    {
        using var archive = ZipFile.OpenRead(bundle);
        using var file = archive.Entries.First(static entry => entry.Name == FileName).Open();
        using var reader = new BinaryReader(file);
        var (width, height) = (reader.ReadInt32(), reader.ReadInt32());
        var kinds = reader.ReadBytes(width * height);
        var villages = new (int, int)[reader.ReadInt32()];
        for (var i = 0; i < villages.Length; i++) villages[i] = (reader.ReadInt32(), reader.ReadInt32());
        return new(width, kinds, villages);
    }

    public bool IsOpen(int node) => (uint)node < (uint)kinds.Length && kinds[node] != Closed;

    /// <summary>An army that halts spreads over the nodes around its own, which a bridge, a bank and houses don't leave it.</summary>
    public bool HasRoom(int node) => Around(node, 1).All(IsOpen) && kinds[node] != Houses;

    public bool HasHouses(int node) => IsOpen(node) && kinds[node] == Houses;

    /// <summary>Houses stand here from now on, up to so many steps away.</summary>
    public void Build(int node, int steps)
    {
        foreach (var near in Around(node, steps))
            if (IsOpen(near)) kinds[near] = Houses;
    }

    public Vector2 PlaceOf(int node) => Hexagon.ROffsetToWorld(node % Width, node / Width, grid.transform);
    public float Distance(int from, int to) => (PlaceOf(to) - PlaceOf(from)).Length();
    public int Steps(int from, int to) => Hexagon.DistanceROffset(new(from % Width, from / Width), new(to % Width, to / Width));

    /// <summary>All nodes up to so many steps away, the nearest first.</summary>
    public IEnumerable<int> Around(int node, int steps)
    {
        var (x, y) = (node % Width, node / Width);
        if (Contains(new(x, y))) yield return node;
        for (var ring = 1; ring <= steps; ring++)
            foreach (var near in Hexagon.GetNeighbourROffsetIter(x, y, ring))
                if (Contains(near)) yield return near.X + near.Y * Width;
    }

    /// <summary>
    /// The nodes from the first step to the target, roads first and woods last; null where no way leads there.
    /// It leads around houses wherever it can, and ends before those of its target.
    /// </summary>
    /// <param name="taken">Where somebody stands: it leads around that, too.</param>
    public List<int>? FindWay(int from, int to, HashSet<int>? taken = null)
    {
        if (!IsOpen(from) || !IsOpen(to)) return null;
        var before = new Dictionary<int, int> { [from] = from };
        var spent = new Dictionary<int, float> { [from] = 0f };
        var open = new PriorityQueue<int, float>();
        open.Enqueue(from, 0f);
        while (open.TryDequeue(out var at, out _))
        {
            if (at == to) break;
            for (var side = 0; side < (int)Direction.Types; side++)
            {
                var near = Hexagon.GetNeighbourROffset(at % Width, at / Width, side);
                var next = near.X + near.Y * Width;
                if (!Contains(near) || kinds[next] == Closed) continue;
                var cost = spent[at] + kinds[next] switch { Road => 1f, Wood => 3f, Houses => 1f + Detour, _ => 1.6f };
                if (taken?.Contains(next) == true) cost += Detour;
                if (spent.TryGetValue(next, out var known) && known <= cost) continue;
                (spent[next], before[next]) = (cost, at);
                open.Enqueue(next, cost + Distance(next, to) / (2f * InnerRadius));
            }
        }
        if (!before.ContainsKey(to)) return null;
        List<int> way = [];
        for (var at = to; at != from; at = before[at]) way.Add(at);
        way.Reverse();
        while (way.Count > 0 && kinds[way[^1]] == Houses) way.RemoveAt(way.Count - 1);
        return way;
    }

    bool Contains(Int2 node) => (uint)node.X < (uint)Width && (uint)node.Y < (uint)Height;
}
