using Trelm.Map;

namespace Trelm.Tests;

/// <summary>Villages that have grown from random nodes, with roads between most neighbours and, where wanted, holes in the land.</summary>
static class MadeUpLand
{
    public static AreaCollection Make(Random random, int width, int height, int villages, double holes = 0)
    {
        var land = new AreaCollection { size = new(width, height), areaIds = new ushort[width * height], manager = new() };
        land.cellPerCollection = Int2.One;
        land.areaCells = [[]];
        land.manager.config.InitConfig(width, height, 1, 1, width, height);
        land.manager.InitHexagonMap(2.5f);
        var growing = new List<int>();
        for (var i = 0; i < villages; i++)
        {
            int node;
            do node = random.Next(width * height);
            while (land.areaIds[node] != 0);
            land.areaIds[node] = (ushort)(i + 1);
            land.areas.Add(new() { idx = (ushort)i, centerX = (short)(node % width), centerY = (short)(node / width), totalCount = 1, validCount = 1, neighbours = [] });
            land.areaCells[0]!.Add((ushort)i);
            growing.Add(node);
        }
        while (growing.Count > 0)
        {
            var from = random.Next(growing.Count);
            var free = Enumerable.Range(0, 6).Select(dir => land.NeighbourOf(growing[from], dir)).Where(node => node >= 0 && land.areaIds[node] == 0).ToArray();
            if (free.Length == 0)
            {
                growing.RemoveAt(from);
                continue;
            }
            var taken = free[random.Next(free.Length)];
            land.areaIds[taken] = land.areaIds[growing[from]];
            growing.Add(taken);
        }
        var centers = land.areas.Select(area => land.GetLocalIndex(area.centerX, area.centerY)).ToHashSet();
        for (var node = 0; node < land.areaIds.Length; node++)
            if (random.NextDouble() < holes && !centers.Contains(node)) land.areaIds[node] = 0;
        Join(land, random);
        return land;
    }

    static void Join(AreaCollection land, Random random)
    {
        var pairs = new HashSet<(int, int)>();
        for (var node = 0; node < land.areaIds!.Length; node++)
            for (var dir = 0; dir < 6; dir++)
                if (land.NeighbourOf(node, dir) is >= 0 and var other && land.areaIds[node] != 0 && land.areaIds[other] != 0 && land.areaIds[node] > land.areaIds[other])
                    pairs.Add((land.areaIds[node] - 1, land.areaIds[other] - 1));
        // neighbours with a road come last
        foreach (var withRoad in new[] { false, true })
            foreach (var (a, b) in pairs.Where(pair => HasRoad(pair) == withRoad))
            {
                land.areas[a].neighbours!.Add((ushort)b);
                land.areas[b].neighbours!.Add((ushort)a);
                if (!withRoad)
                {
                    land.areas[a].neighboursForPathOffset++;
                    land.areas[b].neighboursForPathOffset++;
                }
                else land.AddAreaPath(a, b, new() { collection = land, startAreaId = (ushort)a, endAreaId = (ushort)b, startNodeIdx = 0 });
            }

        // the same answer both times
        bool HasRoad((int A, int B) pair) => new Random(pair.A * 1000 + pair.B + seed).Next(3) > 0;
    }

    static readonly int seed = 5;
}
