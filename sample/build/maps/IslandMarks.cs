using System.Collections;
using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;
using Trelm.Map;

namespace Trelm.Sample.Build;

/// <summary>
/// Adds the special features of a map: railways and highways, groups of villages, buildings and boxes in the fog, and the prosperity of
/// each village.
/// </summary>
static class IslandMarks
{
    /// <summary>Number of levels of prosperity, which begin with 0.</summary>
    public const int Levels = 6;

    /// <summary>Villages within this distance of the player's city, in world units, are in the war zone.</summary>
    const float WarZone = 170f;

    /// <summary>Adds the groups of villages, the buildings and boxes in the fog, the railway and the highway to the map's data.</summary>
    public static void Add(Island island, AreaCollection areas)
    {
        GroupVillages(island, areas);
        HideInFog(island, areas);
        AddSpecialRoad(island, areas, island.plan.railway, SpecialPathType.Railway);
        AddSpecialRoad(island, areas, island.plan.highway, SpecialPathType.Highway);
    }

    /// <summary>
    /// Paints the land of each village. The land of a richer village is brighter, and everything else is transparent. The picture has one
    /// pixel for every second node in both directions, and its first row has the greatest z.
    /// </summary>
    public static byte[] PaintProsperity(Island island, AreaCollection areas)
    {
        var (width, height) = (island.Grid.MapWidth / 2, island.Grid.MapHeight / 2);
        using var picture = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        var pixels = new byte[width * height * 4];
        byte[] shadesOfVillages = [.. island.Villages.Select((_, village) => (byte)(ProsperityOf(island, village) * 255 / (Levels - 1)))];
        for (var y = 0; y < height; y++)
            for (var x = 0; x < width; x++)
            {
                var node = island.Grid.GetNodeIndex(x * 2, y * 2);
                var pixel = (x + (height - 1 - y) * width) * 4;
                // An obstructed area is a lake or a mountain, which belongs to no village. Water is not painted either.
                if (areas.GetAreaFromNode(node) is not { isObstructed: false } area || !island.Land[node]) continue;
                // Red contains the brightness, and alpha makes the land visible. The area of a village has the same index as the village.
                pixels[pixel] = shadesOfVillages[area.idx];
                pixels[pixel + 3] = byte.MaxValue;
            }
        Marshal.Copy(pixels, 0, picture.GetPixels(), pixels.Length);
        return picture.Encode(SKEncodedImageFormat.Png, quality: 100).ToArray();
    }

    /// <summary>Returns the level of prosperity of a village. Large villages and those near a river are richer.</summary>
    public static int ProsperityOf(Island island, int village)
    {
        var (_, place, level) = island.Villages[village];
        var riverBonus = island.ToRiver(place) < 40f ? 1f : 0f;
        // The noise changes slowly, so villages that are close together have similar levels. Subtracting 0.6 makes use of all levels: the
        // sum is then between 0.4 and 5.9, and its fraction is cut off.
        return Math.Clamp((int)(level + 2.5f * Noise.At(place, scale: 0.006f, seed: 41) + riverBonus - 0.6f), 0, Levels - 1);
    }

    /// <summary>
    /// Marks the villages that belong to each group: towns, and villages on the coast, near mountains, near a river and in the war zone.
    /// </summary>
    static void GroupVillages(Island island, AreaCollection areas)
    {
        Func<Island.Village, bool>[] tags =
        [
            static village => village.Level > 1,
            village => island.IsNearCoast(village.Place, 50f),
            village => island.NodesAround(village.Node, 30f).Any(node => island.High[node]),
            village => island.ToRiver(village.Place) < 30f,
            village => (village.Place - island.plan.home).Length() < WarZone,
        ];
        areas.areaTags = [.. tags.Select(hasTag => new BitArray(
            [.. areas.areas.Select(area => !area.isObstructed && hasTag(island.Villages[area.idx]))]))];
    }

    /// <summary>
    /// Fills the map's two lists of objects that the fog hides from the player: buildings and boxes. Some villages get one of them nearby,
    /// on a node without woods or houses.
    /// </summary>
    static void HideInFog(Island island, AreaCollection areas)
    {
        areas.fogBuildings = [];
        areas.fogBoxes = [];
        foreach (var area in areas.areas.Where(static area => !area.isObstructed))
        {
            // Every ninth village gets a building, and every fourth of the others a box.
            var list = area.idx % 9 == 4 ? areas.fogBuildings : area.idx % 4 == 1 ? areas.fogBoxes : null;
            if (list is null) continue;
            // Use an open node within this distance of the village. NodesAround returns the nodes by rows, so this is the one with the
            // greatest z. Without an open node, the village gets nothing.
            const float reach = 24f;
            var node = island.NodesAround(island.Villages[area.idx].Node, reach).LastOrDefault(IsOpen, -1);
            if (node < 0) continue;
            var (x, y) = island.Grid.GetNodeCoord(node);
            list.Add(new() { id = (ushort)(list.Count + 1), x = (short)x, y = (short)y, data = island.Villages[area.idx].Level });
        }

        bool IsOpen(int node) => island.Land[node] && !island.High[node] && !island.Built[node] && !island.Wood[node];
    }

    /// <summary>
    /// Turns the roads of the shortest connection between two places into a railway or highway. The connection leads from the village
    /// nearest to one place to the village nearest to the other.
    /// </summary>
    /// <param name="ends">The two places. If there are none, the map has no such railway or highway.</param>
    static void AddSpecialRoad(Island island, AreaCollection areas, Vector2[] ends, SpecialPathType type)
    {
        if (ends.Length != 2) return;
        int from = Nearest(ends[0]), to = Nearest(ends[1]);

        // Search the shortest connection by Dijkstra's algorithm.
        var previous = new Dictionary<int, int> { [from] = from };
        var distances = new Dictionary<int, float> { [from] = 0f };
        var queue = new PriorityQueue<int, float>([(from, 0f)]);
        while (queue.TryDequeue(out var village, out _) && village != to)
            foreach (var next in areas.areas[village].neighbours!)
            {
                // Skip roads that are part of another railway or highway.
                if (areas.GetAreaPath(village, next) is not { pathType: 0 }) continue;
                var distance = distances[village] + (island.Villages[next].Place - island.Villages[village].Place).Length();
                if (distances.TryGetValue(next, out var known) && known <= distance) continue;
                distances[next] = distance;
                previous[next] = village;
                queue.Enqueue(next, distance);
            }
        if (!previous.ContainsKey(to)) return;

        // Follow the connection back from its end to its start. Mark each village and each road on it, and add the road to the line.
        areas.areaPoints ??= [];
        var line = new SpecialAreaPath { type = type };
        for (var village = to; ; village = previous[village])
        {
            var area = areas.areas[village];
            var mark = new AreaPoint
            {
                id = (ushort)areas.areaPoints.Count,
                centerX = area.centerX,
                centerY = area.centerY,
                areaType = (byte)type,
            };
            areas.areaPoints.Add(mark);
            if (village == from) break;
            var path = areas.GetAreaPath(village, previous[village])!;
            path.pathType = (int)type;
            path.GeneratePathPoint();
            var points = path.startAreaId == village ? path.detailPathPoints! : [.. Enumerable.Reverse(path.detailPathPoints!)];
            // Add every second point, which is enough for a smooth line. The client expects lines in units of a node's outer radius.
            for (var i = 0; i < points.Count - 1; i += 2) line.AddPoint(points[i] / island.Grid.OuterRadius, areas.areaPoints.Count - 1);
        }
        line.AddPoint(island.Villages[from].Place / island.Grid.OuterRadius, areas.areaPoints.Count - 1);
        areas.specialAreaPaths.paths.Add(line);

        // Returns the index of the village that is nearest to a place.
        int Nearest(Vector2 place) => island.Villages.IndexOf(island.Villages.MinBy(village => (village.Place - place).Length())!);
    }
}
