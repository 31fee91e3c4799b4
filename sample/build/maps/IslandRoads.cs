using System.Numerics;
using System.Runtime.InteropServices;
using Trelm.Map;

namespace Trelm.Sample.Build;

/// <summary>Divides the land among the villages, and connects neighbouring villages by roads.</summary>
sealed class IslandRoads
{
    const int Directions = 12, Sides = (int)Direction.Types;

    /// <summary>Number of steps that a road leads straight out of a village. It runs between the houses in one of six directions.</summary>
    const int StraightSteps = 2;

    /// <summary>Cost of a turn by 0, 1, 2 or 3 steps of 30 degrees. Roads never turn by more.</summary>
    static readonly float[] turnCosts = [0f, 0.35f, 0.9f, 3f];

    readonly Island island;
    readonly SectorManager grid;

    /// <summary>
    /// The bridges: the node in the middle, one of the six directions, and whether the bridge's centre lies half a node before that node.
    /// </summary>
    public readonly List<(int Node, int Side, bool IsBetween)> Bridges = [];

    /// <summary>The nodes that roads touch.</summary>
    public readonly HashSet<int> Nodes = [];

    public readonly AreaCollection Areas;

    public IslandRoads(Island island)
    {
        (this.island, grid) = (island, island.Grid);
        Areas = new() { size = new(grid.MapWidth, grid.MapHeight), areaIds = new ushort[grid.Count], manager = grid };
        foreach (var village in island.Villages)
        {
            var (x, y) = grid.GetNodeCoord(village.Node);
            Areas.areas.Add(new() { idx = (ushort)Areas.areas.Count, centerX = (short)x, centerY = (short)y, neighbours = [] });
        }
        FenceMountains();
        ShareOut();
        Join();
        IslandMarks.Add(island, Areas);
        DrawFromAfar();
    }

    /// <summary>
    /// Makes mountains that stand alone areas of their own. They have no village: in the game, such an area belongs to the owner of the
    /// land around it.
    /// </summary>
    void FenceMountains()
    {
        const int least = 20, most = 260;
        var seen = new HashSet<int>();
        foreach (var peak in island.Peaks)
        {
            List<int> range = [];
            var open = new Stack<int>([peak.Node]);
            while (open.TryPop(out var node))
            {
                if (!island.High[node] || !seen.Add(node)) continue;
                range.Add(node);
                foreach (var next in grid.GetNodeNeighbourIdxIter(node, 0)) open.Push(next);
            }
            if (range.Count is < least or > most || range.Exists(node => !island.Land[node] || island.River[node])) continue;
            var (x, y) = grid.GetNodeCoord(range[range.Count / 2]);
            Areas.areas.Add(new() { idx = (ushort)Areas.areas.Count, centerX = (short)x, centerY = (short)y, neighbours = [], totalCount = (ushort)range.Count });
            foreach (var node in range) Areas.areaIds![node] = (ushort)Areas.areas.Count;
        }
    }

    /// <summary>
    /// Gives each node to the village that reaches it at the lowest cost. Rivers and mountains cost more, so that borders follow them.
    /// </summary>
    void ShareOut()
    {
        var sea = FindSea();
        var spent = new float[grid.Count];
        Array.Fill(spent, float.PositiveInfinity);
        var open = new PriorityQueue<(int Node, int Village), float>();
        for (var i = 0; i < island.Villages.Count; i++) open.Enqueue((island.Villages[i].Node, i), spent[island.Villages[i].Node] = 0f);
        while (open.TryDequeue(out var at, out var cost))
        {
            if (Areas.areaIds![at.Node] != 0) continue;
            Areas.areaIds[at.Node] = (ushort)(at.Village + 1);
            var area = Areas.areas[at.Village];
            area.totalCount++;
            if (island.Land[at.Node] && !island.High[at.Node] && !island.River[at.Node]) area.validCount++;
            foreach (var next in grid.GetNodeNeighbourIdxIter(at.Node, 0))
            {
                if (sea[next]) continue;
                var total = cost + 1f + Noise.At(grid.GetNodePosition(next), 0.05f, 50) + (island.River[next] ? 4f : island.High[next] ? 1.5f : 0f);
                if (total < spent[next]) open.Enqueue((next, at.Village), spent[next] = total);
            }
        }
    }

    bool[] FindSea()
    {
        var sea = new bool[grid.Count];
        var open = new Stack<int>([0]);
        while (open.TryPop(out var node))
        {
            if (sea[node] || island.Land[node]) continue;
            sea[node] = true;
            foreach (var next in grid.GetNodeNeighbourIdxIter(node, 0)) open.Push(next);
        }
        return sea;
    }

    void Join()
    {
        var pairs = new HashSet<(int, int)>();
        for (var node = 0; node < grid.Count; node++)
            foreach (var other in grid.GetNodeNeighbourIdxIter(node, 0))
                if (Areas.areaIds![node] > Areas.areaIds[other] && Areas.areaIds[other] != 0) pairs.Add((Areas.areaIds[node] - 1, Areas.areaIds[other] - 1));
        var ordered = pairs.Order().ToArray();
        var ways = ordered.AsParallel().AsOrdered().Select(pair => IsVillage(pair.Item1) && IsVillage(pair.Item2) && IsShort(pair) ? FindWay(island.Villages[pair.Item1].Node, island.Villages[pair.Item2].Node) : null).ToArray();
        // Add the neighbours with a road last, because the client expects them at the end of each list.
        foreach (var withRoad in (bool[])[false, true])
            for (var i = 0; i < ordered.Length; i++)
            {
                if (ways[i] is not null != withRoad) continue;
                var (from, to) = ordered[i];
                Areas.areas[from].neighbours!.Add((ushort)to);
                Areas.areas[to].neighbours!.Add((ushort)from);
                if (ways[i] is { } way) Build(from, to, way);
            }
    }

    bool IsVillage(int area) => area < island.Villages.Count;

    /// <summary>True if no third village is nearer to both villages. If there is one, the roads to that village are enough.</summary>
    bool IsShort((int From, int To) pair)
    {
        Vector2 from = island.Villages[pair.From].Place, to = island.Villages[pair.To].Place;
        var distance = (to - from).Length() * 0.96f;
        return !island.Villages.Exists(other => other.Place != from && other.Place != to && (other.Place - from).Length() < distance && (other.Place - to).Length() < distance);
    }

    /// <summary>
    /// Finds the best route for a road. Returns its steps, each as one of twelve directions, or null if there is no route.
    /// </summary>
    List<int>? FindWay(int from, int to)
    {
        var target = grid.GetNodePosition(to);
        // The search needs to know the direction of the last step, so its states are a node and a direction, combined in one number.
        var reached = new Dictionary<int, (float Spent, int Before)>();
        var open = new PriorityQueue<int, float>();
        var gates = new int[Sides];
        for (var side = 0; side < Sides; side++)
        {
            gates[side] = Go(to, side * 2, StraightSteps);
            Enter(Go(from, side * 2, StraightSteps), side * 2, 0f, -1);
        }
        while (open.TryDequeue(out var at, out _) && reached.Count < 60000)
        {
            var (node, ahead) = Math.DivRem(at, Directions);
            for (var side = 0; side < Sides; side++)
                if (gates[side] == node && Turn(ahead, (side * 2 + 6) % Directions) <= 2) return Steps(at, (side * 2 + 6) % Directions);
            var spent = reached[at].Spent;
            for (var dir = 0; dir < Directions; dir++)
            {
                var turn = Turn(ahead, dir);
                // Bridges are straight, and lead only in the six directions to neighbouring nodes.
                if (turn >= turnCosts.Length || island.River[node] && turn > 0 || Step(node, dir) is not (>= 0 and var next)) continue;
                if (!island.Land[next] || island.High[next] || dir % 2 != 0 && (island.River[next] || !IsDryBetween(node, dir))) continue;
                var length = dir % 2 == 0 ? 1f : 1.7320508f;
                Enter(next, dir, spent + length * (island.Wood[next] ? 1.5f : 1f) + turnCosts[turn] + (island.River[next] ? 4f : 0f), at);
            }
        }
        return null;

        void Enter(int node, int dir, float cost, int origin)
        {
            if (node < 0 || !island.Land[node]) return;
            var state = node * Directions + dir;
            ref var known = ref CollectionsMarshal.GetValueRefOrAddDefault(reached, state, out var isKnown);
            if (isKnown && known.Spent <= cost) return;
            known = (cost, origin);
            open.Enqueue(state, cost + (grid.GetNodePosition(node) - target).Length() / (2f * grid.InnerRadius));
        }

        List<int> Steps(int at, int arriving)
        {
            List<int> steps = [arriving, arriving];
            for (; reached[at].Before is >= 0 and var before; at = before) steps.Add(at % Directions);
            steps.AddRange([at % Directions, at % Directions]);
            steps.Reverse();
            return steps;
        }
    }

    /// <summary>
    /// Adds the road between two villages, with its bridges. The first and the last step are not stored, because the path starts and ends
    /// beside the centres of the villages.
    /// </summary>
    void Build(int from, int to, List<int> steps)
    {
        var node = island.Villages[from].Node;
        var path = new AreaPath { collection = Areas, startAreaId = (ushort)from, endAreaId = (ushort)to, startNodeIdx = Step(node, steps[0]) };
        for (var i = 1; i < steps.Count - 1; i++) path.AddPathPoint((AreaPath.PathDir)steps[i]);
        Areas.AddAreaPath(from, to, path);
        var wet = new List<int>();
        foreach (var dir in steps)
        {
            Nodes.Add(node);
            if (dir % 2 != 0 && Between(node, dir) is var (left, right)) Nodes.UnionWith([left, right]);
            node = Step(node, dir);
            if (island.River[node]) wet.Add(node);
            else if (wet.Count > 0)
            {
                Bridges.Add((wet[wet.Count / 2], dir / 2, wet.Count % 2 == 0));
                wet.Clear();
            }
        }
        Nodes.Add(node);
    }

    /// <summary>
    /// Joins the roads to a few long lines, which the map shows from far above. At each village, a line follows the road that goes on most
    /// nearly straight.
    /// </summary>
    void DrawFromAfar()
    {
        const float sharpTurn = 0.35f;
        var roads = Areas.areas.ConvertAll(_ => new List<AreaPath>());
        foreach (var path in Areas.areaPaths.Values.Where(static path => path.pathType == 0))
        {
            path.GeneratePathPoint();
            roads[path.startAreaId].Add(path);
            roads[path.endAreaId].Add(path);
        }
        for (var first = 0; first < roads.Count; first++)
            while (roads[first].Count > 0)
            {
                var line = new SpecialAreaPath { type = SpecialPathType.Default };
                var ahead = Leaving(roads[first][0], first);
                for (var at = first; roads[at].Count > 0;)
                {
                    var path = roads[at].MaxBy(road => Vector2.Dot(Leaving(road, at), ahead))!;
                    if (Vector2.Dot(Leaving(path, at), ahead) < sharpTurn) break;
                    var points = PointsFrom(path, at);
                    for (var i = line.position.Count == 0 ? 0 : 2; i < points.Length - 1; i += 2) line.AddPoint(points[i] / grid.OuterRadius, -1);
                    line.AddPoint(points[^1] / grid.OuterRadius, -1);
                    roads[path.startAreaId].Remove(path);
                    roads[path.endAreaId].Remove(path);
                    at = path.startAreaId == at ? path.endAreaId : path.startAreaId;
                    ahead = -Leaving(path, at);
                }
                Areas.specialAreaPaths.paths.Add(line);
            }

        Vector2 Leaving(AreaPath path, int village) => PointsFrom(path, village) is var points ? (points[Math.Min(4, points.Length - 1)] - points[0]).Normalised() : default;
        static Vector2[] PointsFrom(AreaPath path, int village) => path.startAreaId == village ? [.. path.detailPathPoints!] : [.. path.detailPathPoints!.AsEnumerable().Reverse()];
    }

    bool IsDry(int node) => island.Land[node] && !island.River[node] && !island.High[node];

    static int Turn(int from, int to) => Math.Min((to - from + Directions) % Directions, (from - to + Directions) % Directions);

    bool IsDryBetween(int node, int dir)
    {
        var (left, right) = Between(node, dir);
        return left >= 0 && right >= 0 && IsDry(left) && IsDry(right);
    }

    /// <summary>Returns the two nodes between which a diagonal step passes.</summary>
    (int Left, int Right) Between(int node, int dir) => (grid.GetNodeNeighbourIdx(node, dir / 2), grid.GetNodeNeighbourIdx(node, (dir / 2 + 1) % Sides));

    int Go(int node, int dir, int steps)
    {
        for (; steps > 0 && node >= 0; steps--) node = Step(node, dir);
        return node;
    }

    int Step(int node, int dir)
    {
        var next = grid.GetNodeNeighbourIdx(node, dir / 2);
        return dir % 2 == 0 || next < 0 ? next : grid.GetNodeNeighbourIdx(next, (dir / 2 + 1) % Sides);
    }
}
