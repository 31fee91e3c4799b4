using Trelm.Map;

namespace Trelm.Tests;

/// <summary>
/// Creates random villages for tests. Each village grows from a random node, and most neighbouring villages are connected by a road.
/// </summary>
static class RandomVillages
{
    /// <summary>Random seed that decides which neighbours are connected by a road.</summary>
    const int RoadSeed = 5;

    /// <summary>Creates villages that cover a grid of nodes, except for holes.</summary>
    /// <param name="holes">Share of the nodes that belong to no village, from 0 to 1.</param>
    public static AreaCollection Make(Random random, int width, int height, int villages, double holes = 0)
    {
        // The collection is not divided: a single cell lists all villages.
        var land = new AreaCollection { size = new(width, height), areaIds = new ushort[width * height], manager = new() };
        land.cellPerCollection = Int2.One;
        land.areaCells = [[]];
        land.manager.config.InitConfig(
            width, height, _nodesPerTileX: 1, _nodesPerTileY: 1, _tilesPerSectorX: width, _tilesPerSectorY: height);
        land.manager.InitHexagonMap(2.5f);
        GrowVillages(land, random, villages);

        // Remove random nodes from their villages, but never a centre, because the central node of a village always belongs to it.
        var centres = land.areas.Select(area => land.GetLocalIndex(area.centerX, area.centerY)).ToHashSet();
        for (var node = 0; node < land.areaIds.Length; node++)
            if (random.NextDouble() < holes && !centres.Contains(node)) land.areaIds[node] = 0;
        ConnectNeighbours(land);
        return land;
    }

    /// <summary>Gives each village a random central node, and then adds random neighbouring nodes until no node is left.</summary>
    static void GrowVillages(AreaCollection land, Random random, int villageCount)
    {
        var areaIds = land.areaIds!;

        // The nodes that may still have neighbours without a village.
        var growingNodes = new List<int>();
        for (var i = 0; i < villageCount; i++)
        {
            int centre;
            do centre = random.Next(areaIds.Length);
            while (areaIds[centre] != 0);
            areaIds[centre] = (ushort)(i + 1);      // 0 stands for a node without a village.
            var (x, y) = land.GetLocalCoord(centre);
            var village = new Area
            {
                idx = (ushort)i,
                centerX = (short)x,
                centerY = (short)y,
                totalCount = 1,
                validCount = 1,
                neighbours = [],
            };
            land.areas.Add(village);
            land.areaCells[0]!.Add((ushort)i);
            growingNodes.Add(centre);
        }

        // In each step, the village of a random node gets one of the free nodes next to it.
        while (growingNodes.Count > 0)
        {
            var index = random.Next(growingNodes.Count);
            var freeNeighbours = Enumerable.Range(0, 6)
                .Select(dir => land.NeighbourOf(growingNodes[index], dir))
                .Where(node => node >= 0 && areaIds[node] == 0)
                .ToArray();
            if (freeNeighbours.Length == 0)
            {
                growingNodes.RemoveAt(index);
                continue;
            }
            var addedNode = freeNeighbours[random.Next(freeNeighbours.Length)];
            areaIds[addedNode] = areaIds[growingNodes[index]];
            growingNodes.Add(addedNode);
        }
    }

    /// <summary>Finds the neighbours of each village, and adds roads to most of them.</summary>
    static void ConnectNeighbours(AreaCollection land)
    {
        // Each pair of neighbouring villages is listed once, with the higher index first. The ids in areaIds begin at 1, because 0 stands
        // for no village. So the index of a village is its id minus 1.
        var pairs = new HashSet<(int, int)>();
        for (var node = 0; node < land.areaIds!.Length; node++)
            for (var dir = 0; dir < 6; dir++)
            {
                var neighbour = land.NeighbourOf(node, dir);
                if (neighbour < 0) continue;
                var areaId = land.areaIds[node];
                var neighbourId = land.areaIds[neighbour];
                if (neighbourId != 0 && areaId > neighbourId) pairs.Add((areaId - 1, neighbourId - 1));
            }

        // List the neighbours without a road first, because neighboursForPathOffset is the index of the first neighbour with a road.
        foreach (var withRoad in new[] { false, true })
            foreach (var (a, b) in pairs.Where(pair => HasRoad(pair) == withRoad))
            {
                land.areas[a].neighbours!.Add((ushort)b);
                land.areas[b].neighbours!.Add((ushort)a);
                if (withRoad)
                {
                    // In spite of their names, startAreaId and endAreaId are indices of villages, which begin at 0.
                    var road = new AreaPath { collection = land, startAreaId = (ushort)a, endAreaId = (ushort)b, startNodeIdx = 0 };
                    land.AddAreaPath(a, b, road);
                }
                else
                {
                    land.areas[a].neighboursForPathOffset++;
                    land.areas[b].neighboursForPathOffset++;
                }
            }

        // Two of three pairs have a road. Both rounds of the loop above ask this for each pair, so the same pair must always get the same
        // result.
        static bool HasRoad((int A, int B) pair) => new Random(pair.A * 1000 + pair.B + RoadSeed).Next(3) > 0;
    }
}
