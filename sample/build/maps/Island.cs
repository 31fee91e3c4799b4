using System.Numerics;
using Trelm.Map;

namespace Trelm.Sample.Build;

/// <summary>
/// The land of a map. Its coast, rivers, mountains, villages and woods are computed from the plan of a designer. Nodes are numbered row by
/// row.
/// </summary>
sealed class Island
{
    /// <summary>Half the distance between two opposite sides of a node, in world units.</summary>
    public const float InnerRadius = 2.5f;

    /// <summary>A node belongs to a river if its centre is at most this far from the water.</summary>
    const float Bank = 2f;

    /// <summary>
    /// The valley of a river reaches this far from it, in world units. <see cref="ToRiver"/> finds a river only for places in its valley.
    /// </summary>
    const float Valley = 50f;

    /// <summary>Scales of the models of mountains.</summary>
    public static readonly float[] PeakSizes = [0.65f, 0.95f, 1.25f];

    /// <summary>The hexagonal nodes of the map.</summary>
    public readonly SectorManager Grid = new();
    public readonly List<Peak> Peaks = [];
    public readonly List<Village> Villages = [];
    public readonly Vector2[][] Rivers;

    /// <summary>True for each node on land.</summary>
    public readonly bool[] Land;

    /// <summary>True for each node that belongs to a river.</summary>
    public readonly bool[] River;

    /// <summary>True for each node that is covered by mountains.</summary>
    public readonly bool[] High;

    /// <summary>True for each node that is covered by trees.</summary>
    public readonly bool[] Wood;

    /// <summary>True for each node that belongs to the inner part of a village or city, where the houses stand.</summary>
    public readonly bool[] Built;

    /// <summary>
    /// True for each node that may be within reach of a river. PERF: <see cref="ToRiver"/> measures distances only for these.
    /// </summary>
    readonly bool[] valleys;

    public readonly IslandPlan plan;

    /// <summary>Computes the land. Each step uses the results of the steps before it.</summary>
    public Island(IslandPlan plan)
    {
        this.plan = plan;
        plan.paths = [.. plan.paths.Select(static path => Line.Smooth(path, times: 2))];
        // One sector covers the whole map.
        Grid.config.InitConfig(
            plan.width, plan.height, _nodesPerTileX: 1, _nodesPerTileY: 1, _tilesPerSectorX: plan.width, _tilesPerSectorY: plan.height);
        Grid.InitHexagonMap(InnerRadius);
        Rivers = [.. plan.rivers.Select(MakeRiver)];
        Land = new bool[Grid.Count];
        River = new bool[Grid.Count];
        High = new bool[Grid.Count];
        Wood = new bool[Grid.Count];
        Built = new bool[Grid.Count];
        valleys = new bool[Grid.Count];
        // Mark the nodes around each piece of a river. All points of a piece are at most its length away from its start.
        foreach (var river in Rivers)
            for (var i = 0; i + 1 < river.Length; i++)
                foreach (var node in NodesAround(river[i], Valley + (river[i + 1] - river[i]).Length())) valleys[node] = true;
        Parallel.For(0, Grid.Count, node =>
        {
            var place = Grid.GetNodePosition(node);
            Land[node] = Coast(place) > 0f;
            River[node] = Land[node] && ToRiver(place) < Bank;
        });
        PlaceMountains();
        var hasCities = plan.cities.Length > 0;
        if (hasCities) PlaceCities();
        else PlaceVillages();
        // Around villages, most of the wood has been cleared.
        var cleared = new bool[Grid.Count];
        foreach (var village in Villages)
        {
            var builtRadius = hasCities ? 4f + village.Level * 1.2f : 13f;
            var clearedRadius = hasCities ? 8f + village.Level * 2f : 18f + village.Level * 2f;
            foreach (var node in NodesAround(village.Node, builtRadius)) Built[node] = true;
            foreach (var node in NodesAround(village.Node, clearedRadius))
                cleared[node] = Noise.At(Grid.GetNodePosition(node), scale: 0.07f, seed: 95) < 0.62f;
        }
        Parallel.For(0, Grid.Count, node =>
        {
            if (!Land[node] || High[node] || Built[node] || cleared[node]) return;
            var place = Grid.GetNodePosition(node);
            // Where the noise is above 0.52, there are woods. They cover a little less than half of the land that is left.
            var isAwayFromWater = !IsNearCoast(place, 12f) && ToRiver(place) > 6f;
            Wood[node] = isAwayFromWater && IsFree(place, 3f) && Noise.At(place, scale: 0.011f * plan.grain, seed: 21, octaves: 3) > 0.52f;
        });
    }

    /// <summary>
    /// Returns the distance of a place from the coast, roughly in thousands of world units. It is positive on land and negative in the sea.
    /// </summary>
    public float Coast(Vector2 place)
    {
        // The plan either lists discs of land and water, or describes a single island.
        if (plan.land.Length > 0) return CoastOfDiscs(place);
        // The island is an ellipse whose shape is distorted by noise. The noise was chosen for an ellipse with this radius. So find the
        // same place on an island of that size, and use the noise there. Then small islands have the same kind of coast as large ones.
        const float usualRadius = 1250f;
        var sizeFactor = plan.radius.X / usualRadius;
        var usualPlace = place / sizeFactor;
        var warp = Noise.OffsetAt(usualPlace, scale: 0.0026f, seedX: 3, seedZ: 9, octaves: 3);
        // The noise moves each place by up to 310 units in both directions. The body is 1 in the middle of the ellipse, 0 at its edge and
        // negative outside. Smaller noise then adds bays and headlands.
        var body = 1f - ((usualPlace + warp * 620f) * sizeFactor / plan.radius).Length();
        var coast = (body + (Noise.At(usualPlace, scale: 0.012f, seed: 5, octaves: 3) - 0.5f) * 0.16f) * sizeFactor;
        // At least 60 units along the edges of the map are water, so the coast also depends on the distance from there. This distance
        // counts double (0.002 instead of 0.001), so that it is the smaller one only near the edges.
        var edges = Vector2.Min(place - Grid.MapOrigin, Grid.MapOrigin + Grid.MapSize - place);
        return MathF.Min(coast, (MathF.Min(edges.X, edges.Y) - 60f) * 0.002f);
    }

    /// <summary>Returns true for a place in the sea, or on land within this distance of the coast, roughly in world units.</summary>
    public bool IsNearCoast(Vector2 place, float distance) => Coast(place) < distance * 0.001f;

    /// <summary>Returns true when all paths and single decorations of the plan are farther away than the given distance.</summary>
    public bool IsFree(Vector2 place, float distance)
    {
        if (plan.things.Length + plan.paths.Length == 0) return true;
        return !plan.things.Any(thing => (thing.at - place).Length() < thing.room + distance)
            && !plan.paths.Any(path => Line.Distance(path, place, out _) < distance);
    }

    /// <summary>
    /// Returns the distance of a place from the coast for a plan with discs of land and water instead of a single island. As in <see
    /// cref="Coast"/>, it is roughly in thousands of world units, positive on land and negative in the sea.
    /// </summary>
    float CoastOfDiscs(Vector2 place)
    {
        // Distort the coast with noise, as for a single island. The noise moves each place by up to half of "stray", which grows with the
        // map.
        var stray = plan.straying * Grid.MapSize.X;
        var warp = Noise.OffsetAt(place, scale: 5f / Grid.MapSize.X, seedX: 3, seedZ: 9, octaves: 3);
        var at = place + warp * stray;
        // Begin with water everywhere, and apply the discs in their order.
        var land = -1f;
        foreach (var disc in plan.land)
        {
            // X and Y are the centre of the disc, and Z is its radius, which is negative for a disc of water. Convert the distance from the
            // edge of the disc to thousands of world units. It is positive inside.
            var inside = (MathF.Abs(disc.Z) - (at - new Vector2(disc.X, disc.Y)).Length()) * 0.001f;
            land = disc.Z > 0f ? MathF.Max(land, inside) : MathF.Min(land, -inside);
        }
        // Add bays and headlands with smaller noise. Its effect is 0.2 times that of the noise above. The factor 0.001 converts it to
        // thousands of units, so both factors together are 0.0002.
        return land + (Noise.At(place, scale: 21f / Grid.MapSize.X, seed: 5, octaves: 3) - 0.5f) * stray * 0.0002f;
    }

    /// <summary>
    /// Returns the distance to the water of the nearest river. It is negative in the water, and infinite if no river is near.
    /// </summary>
    public float ToRiver(Vector2 place)
    {
        var best = float.PositiveInfinity;
        if (Grid.GetNodeIndex(place.X, place.Y) is not (>= 0 and var node) || !valleys[node]) return best;
        foreach (var river in Rivers) best = MathF.Min(best, Line.Distance(river, place, out var along) - HalfWidth(along));
        return best;
    }

    /// <summary>Returns half the width of a river at a position along its line, from 0 at the source to 1 at the mouth.</summary>
    public float HalfWidth(float along) => plan.riverWidth.X + plan.riverWidth.Y * along;

    /// <summary>Returns a river along the line that the designer has drawn, with natural bends.</summary>
    static Vector2[] MakeRiver(Vector2[] drawn)
    {
        var line = Line.Smooth(drawn, times: 3);
        for (var i = 1; i + 1 < line.Length; i++)
            line[i] += Noise.OffsetAt(line[i], scale: 0.012f, seedX: 31, seedZ: 35, octaves: 2) * 70f;
        return Line.Smooth(line, times: 1);
    }

    /// <summary>Places mountains at random along the ridges of the plan, and marks the nodes that they cover.</summary>
    void PlaceMountains()
    {
        // Number of random places that are tried for each point of a ridge. Most of them turn out to be unsuitable.
        const int triesPerPoint = 260;
        // A mountain with the scale 1 covers the nodes within this distance.
        const float coveredRadius = 9.5f;
        // A mountain keeps these distances from rivers, and from paths and single decorations. They are multiplied by the scale of the
        // mountain, and the margin is added.
        const float riverDistance = 12f, pathDistance = 10f, margin = 2f;
        // Least distance between two mountains. It is multiplied by the sum of their scales. It is less than the covered radius, so that
        // mountains can overlap.
        const float mountainDistance = 6.2f;
        // Mountains are placed at random in a square around each point of a ridge. This is the length of its sides compared to the width of
        // the ridge. It was chosen by eye.
        const float scatter = 1.875f;
        var random = new Random((int)plan.seed);
        foreach (var ridge in plan.ridges)
            for (var i = 0; i < triesPerPoint * ridge.Length; i++)
            {
                // Choose a place at random: first a point on the line of the ridge, and then an offset from it.
                var along = random.NextSingle() * (ridge.Length - 1);
                var onRidge = Vector2.Lerp(ridge[(int)along], ridge[(int)along + 1], along % 1f);
                var offset = new Vector2(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * (scatter * plan.ridgeWidth);
                var drawn = onRidge + offset;
                var node = Grid.GetNodeIndex(drawn.X, drawn.Y);
                if (node < 0 || !Land[node]) continue;
                // The closer a mountain is to the line of the ridge, the larger it is. The size is negative if the place is clearly beyond
                // the width of the ridge.
                var place = Grid.GetNodePosition(node);
                var nearness = 1f - Line.Distance(ridge, place, out _) / plan.ridgeWidth;
                var size = (int)(nearness * PeakSizes.Length * (0.75f + random.NextSingle() * 0.5f));
                if (size < 0) continue;
                // Leave flat land between the mountains and the coast.
                if (IsNearCoast(place, 1.25f * plan.ridgeWidth)) continue;
                size = Math.Min(size, PeakSizes.Length - 1);
                var scale = PeakSizes[size];
                // Leave room for rivers, paths, single decorations and the mountains that were placed before. Larger mountains need more.
                if (ToRiver(place) < riverDistance * scale + margin || !IsFree(place, pathDistance * scale + margin)) continue;
                if (Peaks.Exists(other => (other.Place - place).Length() < (PeakSizes[other.Size] + scale) * mountainDistance)) continue;
                Peaks.Add(new(place, node, Look: random.Next(Mountain.Looks), size, Turn: random.Next(6)));
            }
        foreach (var peak in Peaks)
            foreach (var node in NodesAround(peak.Node, coveredRadius * PeakSizes[peak.Size])) High[node] = true;
    }

    /// <summary>
    /// Places the villages at random. They are spread evenly, because the required distance between them begins large and shrinks only when
    /// no more places are found.
    /// </summary>
    void PlaceVillages()
    {
        // The villages have a random sequence of their own, which is independent of the mountains.
        var random = new Random((int)plan.seed + 1);
        for (var apart = 66f; Villages.Count < plan.villages && apart > 30f; apart *= 0.97f)
            for (var tries = 0; tries < 3000 && Villages.Count < plan.villages; tries++)
            {
                var node = random.Next(Grid.Count);
                if (!Land[node] || High[node]) continue;
                var place = Grid.GetNodePosition(node);
                if (Villages.Exists(other => (other.Place - place).LengthSquared() < apart * apart)) continue;
                if (IsNearCoast(place, 20f) || ToRiver(place) < 15f) continue;
                // The village and the fields around it need flat land.
                if (NodesAround(node, 14f).Any(near => !Land[near] || High[near])) continue;
                // Of 100 villages, about 66 have level 1, 25 have level 2, and 9 have level 3.
                Villages.Add(new(node, place, Level: random.Next(100) switch { < 66 => 1, < 91 => 2, _ => 3 }));
            }
    }

    /// <summary>
    /// Places the player's city, and then the others at random places, in the order of the plan, which begins with the greatest. Each keeps
    /// a distance from the others, which leaves room for roads.
    /// </summary>
    void PlaceCities()
    {
        // No city is closer to the edge of the map, where the game draws clouds.
        const float rim = 40f;
        // The cities have a random sequence of their own, which is independent of the mountains.
        var random = new Random((int)plan.seed + 1);
        var home = Grid.GetNodeIndex(plan.home.X, plan.home.Y);
        // The levels of cities go from 1 to 4.
        Villages.Add(new(home, Grid.GetNodePosition(home), Level: 3));
        foreach (var kind in plan.cities)
        {
            // An entry contains the level of some cities, their number, and the least distance between them.
            var level = (int)kind.X;
            var count = kind.Y;
            var apart = kind.Z;
            var placedCount = 0;
            for (var tries = 0; tries < 9000 && placedCount < count; tries++)
            {
                var node = random.Next(Grid.Count);
                if (!Land[node] || High[node]) continue;
                var place = Grid.GetNodePosition(node);
                var edges = Grid.MapSize / 2f - Vector2.Abs(place);
                if (MathF.Min(edges.X, edges.Y) < rim) continue;
                // Larger cities need more room at the coast, at rivers and between each other.
                if (IsNearCoast(place, 4f + level) || ToRiver(place) < 5f + level) continue;
                var isTooNear = Villages.Exists(other =>
                    (other.Place - place).Length() < MathF.Max(apart, 10f + (other.Level + level) * 2.5f));
                if (isTooNear) continue;
                Villages.Add(new(node, place, level));
                placedCount++;
            }
        }
    }

    /// <summary>Returns the nodes whose centre is at most this far from the centre of a node.</summary>
    public IEnumerable<int> NodesAround(int node, float distance) => NodesAround(Grid.GetNodePosition(node), distance);

    /// <summary>Returns the nodes whose centre is at most this far from a place.</summary>
    IEnumerable<int> NodesAround(Vector2 middle, float distance)
    {
        // Two rows are 1.5 times the outer radius of a node apart. Add a row, because the place can be anywhere in its node.
        var reach = (int)(distance / (1.5f * Grid.OuterRadius)) + 1;
        var (column, row) = Grid.GetNodeCoord(middle.X, middle.Y);
        for (var y = row - reach; y <= row + reach; y++)
            for (var x = column - reach; x <= column + reach; x++)
            {
                var node = Grid.GetNodeIndex(x, y);
                if (node >= 0 && (Grid.GetNodePosition(x, y) - middle).Length() <= distance) yield return node;
            }
    }

    /// <summary>A mountain.</summary>
    /// <param name="Place">Position in the world.</param>
    /// <param name="Node">The node on which it stands.</param>
    /// <param name="Look">Index of the model in <see cref="Mountain"/>.</param>
    /// <param name="Size">Index of the size in <see cref="PeakSizes"/>.</param>
    /// <param name="Turn">Rotation in steps of 60 degrees.</param>
    public sealed record Peak(Vector2 Place, int Node, int Look, int Size, int Turn);

    /// <summary>A village, or a city on the global map.</summary>
    /// <param name="Node">The node at its centre.</param>
    /// <param name="Place">Position in the world.</param>
    /// <param name="Level">From 1 to 3 for villages, and up to 4 for cities.</param>
    public sealed record Village(int Node, Vector2 Place, int Level);
}
