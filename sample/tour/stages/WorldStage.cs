using System.Globalization;
using Trelm.Map;

namespace Trelm.Sample.Tour;

/// <summary>Points out ways between the cities of the global map: all up to an empty line at once, the next with a press of the space bar.</summary>
sealed class WorldStage : Component
{
    int next;

    /// <summary>Each a word and what belongs to it.</summary>
    public List<string> steps = [];

    /// <summary>Holds the cities in the order in which the lines count them.</summary>
    public Transform? cities;

    /// <summary>Stands on the route that was shown last.</summary>
    public Transform? troop;

    /// <summary>How far along it, from 0 to 1.</summary>
    public float progress = 0.45f;

    protected override void OnStarted() => Play();

    protected override void OnFrame()
    {
        if (Input.WasPressed(Key.Space)) Play();
        // as large as the cities around it, at any height
        if (troop != null && Camera.Main is { } camera) troop.LocalScale = new(1.35f * MathF.Pow(camera.Transform.Position.Y / 300f, 0.78f));
    }

    void Play()
    {
        while (next < steps.Count && steps[next++] is { Length: > 0 } line) Do(World2D.Instance!, line);
    }

    void Do(World2D world, string line)
    {
        switch (line.Split(' '))
        {
            case ["route", var from, var to, var seconds]:
                var legs = FindRoute(world.globalMapData!, Number(from), Number(to));
                world.ShowCustomCityLines(legs, float.Parse(seconds, CultureInfo.InvariantCulture));
                PlaceTroop(world.globalMapData!, legs);
                break;
            case ["point", var name]: world.UpdateGlobalMapHightlightCity([.. world.globalMapData!.cityLines.Where(known => known.startIdx == Number(name) || known.endIdx == Number(name)).Select(known => Away(known, Number(name)))]); break;
            case ["point"]: world.UpdateGlobalMapHightlightCity([]); break;
            case ["blink", var name]: cities!.Find(name)!.Find("Landmark")!.Get<WorldMapLandmarkScale>()!.SetBlink(true); break;
            default: throw new FormatException($"Nothing on the global map is called '{line}'.");
        }
    }

    int Number(string name)
    {
        for (var i = 0; i < cities!.ChildCount; i++)
            if (cities.Children[i].Name == name) return i;
        throw new FormatException($"There is no city '{name}'.");
    }

    static Int2 Away(CityLine line, int from) => line.startIdx == from ? new(from, line.endIdx) : new(from, line.startIdx);

    /// <summary>The fewest lines from one city to another, each as the pair of its ends.</summary>
    static List<Int2> FindRoute(GlobalMapData map, int from, int to)
    {
        var before = new Dictionary<int, int> { [from] = from };
        var open = new Queue<int>([from]);
        while (open.TryDequeue(out var at) && at != to)
            foreach (var line in map.cityLines)
            {
                if (line.startIdx != at && line.endIdx != at) continue;
                var (_, far) = Away(line, at);
                if (before.TryAdd(far, at)) open.Enqueue(far);
            }
        List<Int2> legs = [];
        for (var at = to; before.TryGetValue(at, out var last) && last != at; at = last) legs.Insert(0, new(last, at));
        return legs;
    }

    void PlaceTroop(GlobalMapData map, List<Int2> legs)
    {
        if (troop == null) return;
        List<Vector2> way = [];
        foreach (var leg in legs)
        {
            var line = map.cityLines.Find(line => new Int2(line.startIdx, line.endIdx) == leg || new Int2(line.endIdx, line.startIdx) == leg)!;
            var points = line.line.GetDetailPosition(1f)!;
            way.AddRange(line.startIdx == leg.X ? points : Enumerable.Reverse(points));
        }
        if (way.Count < 2) return;
        var at = (int)(progress * (way.Count - 2));
        var ahead = way[at + 1] - way[at];
        troop.Object.SetActive(true);
        troop.Position = new(way[at].X, 0f, way[at].Y);
        troop.Rotation = Rotation.Euler(0f, MathF.Atan2(ahead.X, ahead.Y) * Maths.RadToDeg, 0f);
    }
}
