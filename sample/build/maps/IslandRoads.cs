using System.Numerics;
using System.Runtime.InteropServices;
using Trelm.Map;

namespace Trelm.Sample.Build;

/// <summary>Divides the land into the areas of the villages, and connects neighbouring villages by roads.</summary>
sealed class IslandRoads
{
    /// <summary>
    /// Number of directions in which a road can leave a node. They are numbered from 0. Even directions lead to one of the six neighbours.
    /// Odd directions lead between two neighbours to the node behind them.
    /// </summary>
    const int Directions = 12;

    /// <summary>Number of neighbours of a node.</summary>
    const int Sides = (int)Direction.Types;

    /// <summary>
    /// Number of steps for which a road leads straight out of a village, between its houses. Villages only have room for this in the
    /// directions of the six neighbours.
    /// </summary>
    const int StraightSteps = 2;

    /// <summary>The sharpest turn with which a road may enter a village, in steps of 30 degrees.</summary>
    const int SharpestTurn = 2;

    /// <summary>Stands for the state before the first one in <see cref="FindWay"/>.</summary>
    const int NoState = -1;

    /// <summary>Cost of a turn by 0, 30, 60 or 90 degrees. Roads never turn by more.</summary>
    static readonly float[] turnCosts = [0f, 0.35f, 0.9f, 3f];

    readonly Island island;
    readonly SectorManager grid;

    /// <summary>
    /// The bridges. "Node" is the node in the middle, and "Side" is the direction of the road as one of the six sides of the node. If
    /// "IsBetween" is true, the centre of the bridge lies between this node and the one before it on the road.
    /// </summary>
    public readonly List<(int Node, int Side, bool IsBetween)> Bridges = [];

    /// <summary>The nodes that are touched by a road.</summary>
    public readonly HashSet<int> Nodes = [];

    /// <summary>
    /// The areas of the villages in the format of the client, with the roads between them. The index of an area is that of its village.
    /// </summary>
    public readonly AreaCollection Areas;

    /// <summary>Makes the areas and the roads. Each step uses the results of the steps before it.</summary>
    public IslandRoads(Island island)
    {
        this.island = island;
        grid = island.Grid;
        Areas = new() { size = new(grid.MapWidth, grid.MapHeight), areaIds = new ushort[grid.Count], manager = grid };
        foreach (var village in island.Villages)
        {
            var (x, y) = grid.GetNodeCoord(village.Node);
            Areas.areas.Add(new() { idx = (ushort)Areas.areas.Count, centerX = (short)x, centerY = (short)y, neighbours = [] });
        }
        SeparateMountains();
        DivideLand();
        ConnectAreas();
        // This turns some of the roads into a railway and a highway. Only the other roads become part of the long lines.
        IslandMarks.Add(island, Areas);
        JoinRoadsToLongLines();
    }

    /// <summary>
    /// Makes an area of its own from each group of mountains that is neither too small nor too large. Such an area has no village. In the
    /// game, it belongs to the owner of the land around it.
    /// </summary>
    void SeparateMountains()
    {
        // The number of nodes that such an area can have.
        const int least = 20, most = 260;
        var seen = new HashSet<int>();
        foreach (var peak in island.Peaks)
        {
            // Collect all mountain nodes that are connected to this mountain.
            List<int> range = [];
            var open = new Stack<int>([peak.Node]);
            while (open.TryPop(out var node))
            {
                if (!island.High[node] || !seen.Add(node)) continue;
                range.Add(node);
                foreach (var next in grid.GetNodeNeighbourIdxIter(node, startDir: 0)) open.Push(next);
            }
            // Mountains in a river or at the coast stay part of the land around them.
            if (range.Count is < least or > most || range.Exists(node => !island.Land[node] || island.River[node])) continue;
            // An area needs a centre, for which any of its nodes will do.
            var (x, y) = grid.GetNodeCoord(range[range.Count / 2]);
            Areas.areas.Add(new()
            {
                idx = (ushort)Areas.areas.Count,
                centerX = (short)x,
                centerY = (short)y,
                neighbours = [],
                totalCount = (ushort)range.Count,
            });
            // The number of an area is its index plus 1, because 0 stands for no area.
            foreach (var node in range) Areas.areaIds![node] = (ushort)Areas.areas.Count;
        }
    }

    /// <summary>
    /// Gives each node to the village from which it is reached at the lowest cost. Crossing rivers and mountains costs more, so that
    /// borders follow them.
    /// </summary>
    void DivideLand()
    {
        var sea = FindSea();
        var costs = new float[grid.Count];
        Array.Fill(costs, float.PositiveInfinity);
        var queue = new PriorityQueue<(int Node, int Village), float>();
        for (var i = 0; i < island.Villages.Count; i++)
        {
            costs[island.Villages[i].Node] = 0f;
            queue.Enqueue((island.Villages[i].Node, i), 0f);
        }
        // Spread from all villages at the same time, always at the node with the lowest cost. The first village to reach a node gets it.
        while (queue.TryDequeue(out var reached, out var cost))
        {
            var (node, village) = reached;
            // The number of an area is its index plus 1, and 0 stands for no area.
            if (Areas.areaIds![node] != 0) continue;
            Areas.areaIds[node] = (ushort)(village + 1);
            var area = Areas.areas[village];
            area.totalCount++;
            if (IsDry(node)) area.validCount++;
            foreach (var next in grid.GetNodeNeighbourIdxIter(node, startDir: 0))
            {
                if (sea[next]) continue;
                // The noise makes the borders irregular.
                var obstacleCost = island.River[next] ? 4f : island.High[next] ? 1.5f : 0f;
                var nextCost = cost + 1f + Noise.At(grid.GetNodePosition(next), scale: 0.05f, seed: 50) + obstacleCost;
                if (nextCost < costs[next])
                {
                    costs[next] = nextCost;
                    queue.Enqueue((next, village), nextCost);
                }
            }
        }
    }

    /// <summary>
    /// Returns for each node whether it belongs to the sea: all water that is connected to the corner of the map. Lakes don't belong to it.
    /// </summary>
    bool[] FindSea()
    {
        var sea = new bool[grid.Count];
        // Begin with the first node, which is at the corner.
        var waiting = new Stack<int>([0]);
        while (waiting.TryPop(out var node))
        {
            if (sea[node] || island.Land[node]) continue;
            sea[node] = true;
            foreach (var next in grid.GetNodeNeighbourIdxIter(node, startDir: 0)) waiting.Push(next);
        }
        return sea;
    }

    /// <summary>Finds the neighbours of each area, and builds roads between neighbouring villages.</summary>
    void ConnectAreas()
    {
        var pairs = new HashSet<(int From, int To)>();
        for (var node = 0; node < grid.Count; node++)
            foreach (var neighbour in grid.GetNodeNeighbourIdxIter(node, startDir: 0))
            {
                // The number of an area is its index plus 1, and 0 stands for no area. Put the greater number first, so that each pair of
                // areas is added only once.
                int own = Areas.areaIds![node], other = Areas.areaIds[neighbour];
                if (own > other && other != 0) pairs.Add((own - 1, other - 1));
            }
        var ordered = pairs.Order().ToArray();
        var ways = ordered.AsParallel().AsOrdered().Select(pair => FindRoad(pair)).ToArray();
        // Add the neighbours with a road last, because the client expects them at the end of each list.
        foreach (var withRoad in (bool[])[false, true])
            for (var i = 0; i < ordered.Length; i++)
            {
                var hasRoad = ways[i] is not null;
                if (hasRoad != withRoad) continue;
                var (from, to) = ordered[i];
                Areas.areas[from].neighbours!.Add((ushort)to);
                Areas.areas[to].neighbours!.Add((ushort)from);
                if (ways[i] is { } way) AddRoad(from, to, way);
            }
    }

    /// <summary>Returns the direction of each step of the road between two areas, or null if there should be no road.</summary>
    List<int>? FindRoad((int From, int To) pair)
    {
        var needsRoad = IsVillage(pair.From) && IsVillage(pair.To) && NeedsOwnRoad(pair);
        return needsRoad ? FindWay(island.Villages[pair.From].Node, island.Villages[pair.To].Node) : null;
    }

    /// <summary>Returns true for the area of a village. The areas of mountains come after those of all villages.</summary>
    bool IsVillage(int area) => area < island.Villages.Count;

    /// <summary>
    /// Returns true when two villages need a road of their own. They don't if a third village is closer to both of them, because the roads
    /// to this village connect them.
    /// </summary>
    bool NeedsOwnRoad((int From, int To) pair)
    {
        Vector2 from = island.Villages[pair.From].Place, to = island.Villages[pair.To].Place;
        // The third village has to be at least 4% closer to both villages than they are to each other.
        var distance = (to - from).Length() * 0.96f;
        return !island.Villages.Exists(other => other.Place != from && other.Place != to
            && (other.Place - from).Length() < distance && (other.Place - to).Length() < distance);
    }

    /// <summary>
    /// Finds the best route for a road between two villages, which are given by their nodes. Returns the direction of each step, or null if
    /// there is no route. This is the A* algorithm.
    /// </summary>
    List<int>? FindWay(int from, int to)
    {
        // Give up after this many states. Two villages that are so hard to connect need no road.
        const int maxStates = 60000;
        var target = grid.GetNodePosition(to);
        // The cost of a step depends on the direction of the step before it. So a state of the search is a node together with this
        // direction, combined in one number.
        var reached = new Dictionary<int, (float Cost, int Previous)>();
        var queue = new PriorityQueue<int, float>();
        // For each side of the target, the node from which a road leads straight into it.
        var gates = new int[Sides];
        for (var side = 0; side < Sides; side++)
        {
            gates[side] = Go(to, side * 2, StraightSteps);
            Enter(Go(from, side * 2, StraightSteps), side * 2, cost: 0f, previous: NoState);
        }
        while (queue.TryDequeue(out var state, out _) && reached.Count < maxStates)
        {
            var (node, ahead) = Math.DivRem(state, Directions);
            // The road is complete when it reaches a gate of the target, and can enter the village with a turn of at most 60 degrees.
            for (var side = 0; side < Sides; side++)
            {
                // The gate is in the direction "side * 2" from the village, so the road enters in the opposite direction.
                var inwards = (side * 2 + Directions / 2) % Directions;
                if (gates[side] == node && Turn(ahead, inwards) <= SharpestTurn) return Steps(state, inwards);
            }
            var costSoFar = reached[state].Cost;
            for (var dir = 0; dir < Directions; dir++)
            {
                var turn = Turn(ahead, dir);
                // Bridges are straight, and lead only in the six directions to neighbouring nodes.
                var isTurnAllowed = island.River[node] ? turn == 0 : turn < turnCosts.Length;
                if (!isTurnAllowed) continue;
                var next = Step(node, dir);
                if (next < 0 || !island.Land[next] || island.High[next]) continue;
                var isDiagonal = dir % 2 != 0;
                if (isDiagonal && (island.River[next] || !IsDryBetween(node, dir))) continue;
                // Odd directions lead between two neighbours. Such a step is the square root of 3 times as long as a step to a neighbour.
                var length = isDiagonal ? 1.7320508f : 1f;
                var groundCost = length * (island.Wood[next] ? 1.5f : 1f);
                var bridgeCost = island.River[next] ? 4f : 0f;
                Enter(next, dir, costSoFar + groundCost + turnCosts[turn] + bridgeCost, state);
            }
        }
        return null;

        // Adds a state to the search, unless it was reached at a lower cost before.
        void Enter(int node, int dir, float cost, int previous)
        {
            if (node < 0 || !island.Land[node]) return;
            // The state contains both the node and the direction of the step that led to it. Keep only the cheapest way to each state.
            var state = node * Directions + dir;
            ref var known = ref CollectionsMarshal.GetValueRefOrAddDefault(reached, state, out var isKnown);
            if (isKnown && known.Cost <= cost) return;
            known = (cost, previous);
            // The search continues at the state with the lowest sum of its cost and the number of steps that are left at least.
            var stepsLeft = (grid.GetNodePosition(node) - target).Length() / (2f * grid.InnerRadius);
            queue.Enqueue(state, cost + stepsLeft);
        }

        // Returns the directions of all steps of a road. After the last state, the road enters the target in the direction "inwards".
        List<int> Steps(int lastState, int inwards)
        {
            // Follow the states from the end of the road back to its start, and reverse the steps afterwards. In both villages, the road
            // runs straight between the houses. The search leaves these steps out, so add them here.
            List<int> steps = [.. Enumerable.Repeat(inwards, StraightSteps)];
            var state = lastState;
            for (; reached[state].Previous != NoState; state = reached[state].Previous) steps.Add(state % Directions);
            // The first state contains the direction in which the road leaves the first village.
            var outwards = state % Directions;
            steps.AddRange(Enumerable.Repeat(outwards, StraightSteps));
            steps.Reverse();
            return steps;
        }
    }

    /// <summary>
    /// Adds the road between two villages, with its bridges. The stored path lacks the first and the last step, because it starts and ends
    /// beside the centres of the villages.
    /// </summary>
    void AddRoad(int from, int to, List<int> steps)
    {
        var node = island.Villages[from].Node;
        var path = new AreaPath
        {
            collection = Areas,
            startAreaId = (ushort)from,
            endAreaId = (ushort)to,
            startNodeIdx = Step(node, steps[0]),
        };
        for (var i = 1; i < steps.Count - 1; i++) path.AddPathPoint((AreaPath.PathDir)steps[i]);
        Areas.AddAreaPath(from, to, path);
        var riverNodes = new List<int>();
        foreach (var dir in steps)
        {
            Nodes.Add(node);
            if (dir % 2 != 0)
            {
                // An odd direction leads between two neighbours, so the road touches both of them.
                var (left, right) = Between(node, dir);
                Nodes.UnionWith([left, right]);
            }
            node = Step(node, dir);
            if (island.River[node]) riverNodes.Add(node);
            else if (riverNodes.Count > 0)
            {
                // The road has crossed a river, so put a bridge in the middle of the river's nodes. If there is an even number of nodes,
                // the middle is between two of them.
                var middleNode = riverNodes[riverNodes.Count / 2];
                var isBetweenNodes = riverNodes.Count % 2 == 0;
                // Of the 12 directions, a road crosses rivers only in the even ones. These lead through the 6 sides of a node.
                var side = dir / 2;
                Bridges.Add((middleNode, side, isBetweenNodes));
                riverNodes.Clear();
            }
        }
        Nodes.Add(node);
    }

    /// <summary>
    /// Joins the roads to a few long lines, which the map shows when the camera is high above it. At each village, a line continues on the
    /// road that is closest to its direction.
    /// </summary>
    void JoinRoadsToLongLines()
    {
        // A line ends where it would have to turn by a greater angle than the one with this cosine.
        const float sharpTurn = 0.35f;
        // Each point of a line has the number of a marked village. Only railways and highways have such villages.
        const int noVillage = -1;
        var roads = Areas.areas.ConvertAll(_ => new List<AreaPath>());
        foreach (var path in Areas.areaPaths.Values.Where(static path => path.pathType == 0))
        {
            path.GeneratePathPoint();
            roads[path.startAreaId].Add(path);
            roads[path.endAreaId].Add(path);
        }
        // Begin a line at each village that has roads left, and take the roads of the line out of the lists of both their villages.
        for (var first = 0; first < roads.Count; first++)
            while (roads[first].Count > 0)
            {
                var line = new SpecialAreaPath { type = SpecialPathType.Default };
                var ahead = DirectionFrom(roads[first][0], first);
                var village = first;
                while (roads[village].Count > 0)
                {
                    var path = roads[village].MaxBy(road => Vector2.Dot(DirectionFrom(road, village), ahead))!;
                    if (Vector2.Dot(DirectionFrom(path, village), ahead) < sharpTurn) break;
                    var points = PointsFrom(path, village);
                    // Add every second point, which is enough for a smooth line. The line has the first point already if it comes from
                    // another road.
                    var start = line.position.Count == 0 ? 0 : 2;
                    for (var i = start; i < points.Length - 1; i += 2) line.AddPoint(points[i] / grid.OuterRadius, noVillage);
                    line.AddPoint(points[^1] / grid.OuterRadius, noVillage);
                    roads[path.startAreaId].Remove(path);
                    roads[path.endAreaId].Remove(path);
                    village = path.startAreaId == village ? path.endAreaId : path.startAreaId;
                    ahead = -DirectionFrom(path, village);
                }
                Areas.specialAreaPaths.paths.Add(line);
            }

        // Returns the direction in which a road leaves a village, from its first to its fifth point.
        static Vector2 DirectionFrom(AreaPath path, int village)
        {
            var points = PointsFrom(path, village);
            return (points[Math.Min(4, points.Length - 1)] - points[0]).Normalised();
        }

        // Returns the points of a road, beginning at this village.
        static Vector2[] PointsFrom(AreaPath path, int village) =>
            path.startAreaId == village ? [.. path.detailPathPoints!] : [.. path.detailPathPoints!.AsEnumerable().Reverse()];
    }

    /// <summary>Returns true for land without a river or mountains.</summary>
    bool IsDry(int node) => island.Land[node] && !island.River[node] && !island.High[node];

    /// <summary>Returns the angle between two directions, in steps of 30 degrees.</summary>
    static int Turn(int from, int to) => Math.Min((to - from + Directions) % Directions, (from - to + Directions) % Directions);

    /// <summary>
    /// Returns true when a road can take a diagonal step from the node. Such a step leads between two neighbours of the node, so both must
    /// be land without a river or mountains.
    /// </summary>
    /// <param name="dir">The direction of the step, which has an odd number (see <see cref="Directions"/>).</param>
    bool IsDryBetween(int node, int dir)
    {
        var (left, right) = Between(node, dir);
        return left >= 0 && right >= 0 && IsDry(left) && IsDry(right);
    }

    /// <summary>Returns the two neighbours between which an odd direction leads. Even directions lead to a single neighbour.</summary>
    (int Left, int Right) Between(int node, int dir) =>
        (grid.GetNodeNeighbourIdx(node, dir / 2), grid.GetNodeNeighbourIdx(node, (dir / 2 + 1) % Sides));

    /// <summary>Returns the node after several steps in one direction, or -1 outside of the map.</summary>
    int Go(int node, int dir, int steps)
    {
        for (; steps > 0 && node >= 0; steps--) node = Step(node, dir);
        return node;
    }

    /// <summary>Returns the node after one step, or -1 outside of the map.</summary>
    int Step(int node, int dir)
    {
        // An odd direction is a step to one neighbour, and from there a step in the next of the six directions.
        var next = grid.GetNodeNeighbourIdx(node, dir / 2);
        return dir % 2 == 0 || next < 0 ? next : grid.GetNodeNeighbourIdx(next, (dir / 2 + 1) % Sides);
    }
}
