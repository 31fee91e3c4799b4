using System.Globalization;
using Trelm.Map;

namespace Trelm.Sample.Tour;

/// <summary>Shows routes and landmarks on the global map. The steps run up to the next empty line, and the space bar continues.</summary>
sealed class WorldStage : Component
{
    int next;

    /// <summary>
    /// What to show, one step per line: a command of <see cref="Do"/> and its arguments, such as "route Alderford Elmgate 2.5".
    /// </summary>
    public List<string> steps = [];

    /// <summary>Parent of all cities. The map refers to a city by its index among these children.</summary>
    public Transform? cities;

    /// <summary>A troop that is placed on the route that was shown last.</summary>
    public Transform? troop;

    /// <summary>Position of the troop on its route, from 0 at the start to 1 at the end.</summary>
    public float progress = 0.45f;

    protected override void OnStarted() => Play();

    protected override void OnFrame()
    {
        if (Input.WasPressed(Key.Space)) Play();
        // Scale the troop with the height of the camera, so that it always looks as large as the cities around it.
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

    /// <summary>
    /// Finds the route with the fewest lines between two cities. Each element of the result is one line, given by its two cities.
    /// </summary>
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
