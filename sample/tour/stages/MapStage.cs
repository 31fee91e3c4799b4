using System.Globalization;
using Trelm.Map;

namespace Trelm.Sample.Tour;

/// <summary>
/// Shows changes of the map that a server would report in the real game. The scene contains them as a list of texts. An empty text ends a
/// group of changes, and the space bar shows the next group.
/// </summary>
sealed class MapStage : Component
{
    /// <summary>Index of the next line in <see cref="steps"/>.</summary>
    int nextStep;

    /// <summary>
    /// The changes, one per line: a command of <see cref="Do"/> and its arguments, such as "join 1 -230 -300". Positions are relative to
    /// the middle of the map.
    /// </summary>
    public List<string> steps = [];

    protected override void OnCreated() => World2D.OnWorldLoaded += Play;
    protected override void OnDestroyed() => World2D.OnWorldLoaded -= Play;

    protected override void OnFrame()
    {
        if (Input.WasPressed(Key.Space)) Play();
    }

    /// <summary>Makes the next group of changes in <see cref="steps"/>. An empty text separates two groups.</summary>
    void Play()
    {
        if (World2D.Instance?.mapInst is not { collectionInst: { } villages } map) return;
        // MapMgr has to know the loaded world before the map is changed. In the game, a script does this, but this scene has none. Doing it
        // again for each group of steps does no harm.
        MapMgr.Instance.CreateMapArea();
        while (nextStep < steps.Count)
        {
            var line = steps[nextStep++];
            if (string.IsNullOrEmpty(line)) break;
            Do(map, villages, line);
        }
    }

    /// <summary>
    /// Makes the change that a text in <see cref="steps"/> describes, such as "join 1 -230 -300". In this case, the village nearest to this
    /// place joins the union with the number 1. A union is all land of one owner.
    /// </summary>
    static void Do(SectorManagerInstance map, AreaCollectionInstance villages, string line)
    {
        switch (line.Split(' '))
        {
            case ["land", var union, var color, var x, var z, var radius]:
                var unionId = (int)Number(union);
                var members = VillagesAround(Point(x, z), Number(radius));
                Color.TryParse(color, out var unionColor);
                villages.SetUnionColor(unionId, unionColor, unionColor);
                villages.InitUnion(unionId, baseIdxs: [.. members.Take(1)], otherIdxs: [.. members.Skip(1)]);
                break;
            case ["join", var union, var x, var z]:
                villages.ExpandUnion((int)Number(union), NearestVillage(Point(x, z)), isBase: false, animating: true);
                break;
            case ["leave", var x, var z]:
                // The village leaves its union, whatever number is given here.
                villages.CollapseUnion(unionId: 0, NearestVillage(Point(x, z)), animating: true);
                break;
            case ["attack", var x, var z]:
                var attacked = villages.areaInsts[NearestVillage(Point(x, z))];
                attacked.isBlinking = true;
                attacked.unionId = attacked.union?.id ?? 0;
                break;
            case ["fog"]:
                FogOfWarUtil.InitFogOfWarData(map.id, fullyVisible: false);
                break;
            case ["clear"]:
                FogOfWarUtil.SetFogFullyVisible(true);
                break;
            case ["open", var x, var z, var radius]:
                var (column, row) = map.mapData.GetNodeCoord(Number(x), Number(z));
                var radiusInNodes = (int)(Number(radius) / (2f * map.mapData.InnerRadius));
                foreach (var node in Hexagon.GetRangeROffsetIter(column, row, radiusInNodes))
                    FogOfWarUtil.SetAreaFogData(node.X, node.Y, value: 1);
                break;
            case ["light", var color, var x, var z, var reach]:
                Color.TryParse(color, out var lightColor);
                var center = Point(x, z) + map.worldPivot;
                var distance = Number(reach);
                FogOfWarUtil.SetColorOfHighLightFogArea(lightColor);
                FogOfWarUtil.HighlightFogArea(new(center.X - distance, center.X + distance, center.Y - distance, center.Y + distance));
                break;
            case ["trenches"]:
                World2D.SetTrenchEndTime(int.MaxValue);
                break;
            default: throw new FormatException($"'{line}' is not a step for the map. See {nameof(MapStage)}.{nameof(Do)}.");
        }

        // Returns the indices of the villages within a circle, beginning with the nearest one.
        // Obstructed villages are left out, because they join a union only when it encloses them.
        int[] VillagesAround(Vector2 point, float radius) =>
        [
            .. villages.areaInsts
                .Where(static village => !village.area.isObstructed)
                .Select(static village => (int)village.area.idx)
                .Where(index => DistanceTo(index, point) <= radius)
                .OrderBy(index => DistanceTo(index, point)),
        ];

        int NearestVillage(Vector2 point) => villages.areaInsts
            .Where(static village => !village.area.isObstructed)
            .MinBy(village => DistanceTo(village.area.idx, point))!.area.idx;

        float DistanceTo(int villageIndex, Vector2 point)
        {
            var area = villages.areaInsts[villageIndex].area;
            return (map.mapData.GetNodePosition(area.centerX, area.centerY) - point).Length();
        }
    }

    static Vector2 Point(string x, string z) => new(Number(x), Number(z));
    static float Number(string word) => float.Parse(word, CultureInfo.InvariantCulture);
}
