using System.Globalization;
using Trelm.Map;

namespace Trelm.Sample.Tour;

/// <summary>
/// Shows changes of the map that a server would report in the real game. The steps run up to the next empty line, and the space bar
/// continues.
/// </summary>
sealed class MapStage : Component
{
    int next;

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

    void Play()
    {
        if (World2D.Instance?.mapInst is not { collectionInst: { } villages } map) return;
        MapMgr.Instance.CreateMapArea();
        while (next < steps.Count && steps[next++] is { Length: > 0 } line) Do(map, villages, line);
    }

    static void Do(SectorManagerInstance map, AreaCollectionInstance villages, string line)
    {
        switch (line.Split(' '))
        {
            case ["land", var side, var color, var x, var z, var radius]:
                var middle = At(x, z);
                int[] near = [.. villages.areaInsts.Where(static village => !village.area.isObstructed).Select(static village => (int)village.area.idx).Where(idx => (Place(idx) - middle).Length() <= Number(radius)).OrderBy(idx => (Place(idx) - middle).Length())];
                Color.TryParse(color, out var paint);
                villages.SetUnionColor((int)Number(side), paint, paint);
                villages.InitUnion((int)Number(side), [.. near.Take(1)], [.. near.Skip(1)]);
                break;
            case ["join", var side, var x, var z]: villages.ExpandUnion((int)Number(side), Nearest(x, z), isBase: false, animating: true); break;
            case ["leave", var x, var z]: villages.CollapseUnion(0, Nearest(x, z), animating: true); break;
            case ["attack", var x, var z]:
                var attacked = villages.areaInsts[Nearest(x, z)];
                (attacked.isBlinking, attacked.unionId) = (true, attacked.union?.id ?? 0);
                break;
            case ["fog"]: FogOfWarUtil.InitFogOfWarData(map.id, fullyVisible: false); break;
            case ["clear"]: FogOfWarUtil.SetFogFullyVisible(true); break;
            case ["open", var x, var z, var radius]:
                var (column, row) = map.mapData.GetNodeCoord(Number(x), Number(z));
                foreach (var node in Hexagon.GetRangeROffsetIter(column, row, (int)(Number(radius) / (2f * map.mapData.InnerRadius)))) FogOfWarUtil.SetAreaFogData(node.X, node.Y, 1);
                break;
            case ["light", var color, var x, var z, var reach]:
                Color.TryParse(color, out var shine);
                var (center, half) = (At(x, z) + map.worldPivot, Number(reach));
                FogOfWarUtil.SetColorOfHighLightFogArea(shine);
                FogOfWarUtil.HighlightFogArea(new(center.X - half, center.X + half, center.Y - half, center.Y + half));
                break;
            case ["trenches"]: World2D.SetTrenchEndTime(int.MaxValue); break;
            default: throw new FormatException($"Nothing on the map is called '{line}'.");
        }

        Vector2 Place(int village) => map.mapData.GetNodePosition(villages.areaInsts[village].area.centerX, villages.areaInsts[village].area.centerY);
        int Nearest(string x, string z) => villages.areaInsts.Where(static village => !village.area.isObstructed).MinBy(village => (Place(village.area.idx) - At(x, z)).Length())!.area.idx;
    }

    static Vector2 At(string x, string z) => new(Number(x), Number(z));
    static float Number(string word) => float.Parse(word, CultureInfo.InvariantCulture);
}
