using System.Globalization;
using Trelm.Map;

namespace Trelm.Sample.Tour;

/// <summary>
/// Shows routes and landmarks on the global map. The scene contains the steps as a list of texts. An empty text ends a group of steps, and
/// the space bar runs the next group.
/// </summary>
sealed class WorldStage : Component
{
    /// <summary>Index of the next line in <see cref="steps"/>.</summary>
    int nextStep;

    /// <summary>
    /// The steps of the scene, one per line: a command of <see cref="Do"/> and its arguments, such as "route Alderford Elmgate 2.5".
    /// </summary>
    public List<string> steps = [];

    /// <summary>Parent of all cities. The map refers to a city by its index among these children.</summary>
    public Transform? cities;

    /// <summary>A troop that is placed on the route that was shown last.</summary>
    public Transform? troop;

    /// <summary>Position of the troop on its route, from 0 at the start to 1 at the end.</summary>
    public float progress = 0.45f;

    protected override void OnStarted() => Play();

    /// <summary>
    /// Runs the next group of steps when the space bar is pressed, and adjusts the size of the troop to the height of the camera.
    /// </summary>
    protected override void OnFrame()
    {
        if (Input.WasPressed(Key.Space)) Play();
        if (troop == null || Camera.Main is not { } camera) return;
        var height = camera.Transform.Position.Y;
        // Scale the troop with the height of the camera, so that it looks as large as the cities around it. Its scale is 1.35 at a height
        // of 300, and grows a little more slowly than the height.
        troop.LocalScale = new(1.35f * MathF.Pow(height / 300f, 0.78f));
    }

    /// <summary>Runs the next group of steps in <see cref="steps"/>. An empty text separates two groups.</summary>
    void Play()
    {
        while (nextStep < steps.Count)
        {
            var line = steps[nextStep++];
            if (string.IsNullOrEmpty(line)) break;
            Do(World2D.Instance!, line);
        }
    }

    /// <summary>Runs the step that a text in <see cref="steps"/> describes, such as "route Alderford Elmgate 2.5".</summary>
    void Do(World2D world, string line)
    {
        switch (line.Split(' '))
        {
            // Lights up the route between two cities, and places the troop on it.
            case ["route", var from, var to, var seconds]:
                var route = FindRoute(world.globalMapData!, IndexOf(from), IndexOf(to));
                world.ShowCustomCityLines(route, float.Parse(seconds, CultureInfo.InvariantCulture));
                PlaceTroop(world.globalMapData!, route);
                break;
            // Highlights all lines that begin or end at a city.
            case ["point", var name]:
                var city = IndexOf(name);
                var linesOfCity = world.globalMapData!.cityLines.Where(line => line.startIdx == city || line.endIdx == city);
                world.UpdateGlobalMapHightlightCity([.. linesOfCity.Select(line => EndsFrom(line, city))]);
                break;
            // Highlights no lines any more.
            case ["point"]:
                world.UpdateGlobalMapHightlightCity([]);
                break;
            // Makes the landmark of a city blink.
            case ["blink", var name]:
                var landmark = cities!.Find(name)!.Find("Landmark")!;
                landmark.Get<WorldMapLandmarkScale>()!.SetBlink(true);
                break;
            default: throw new FormatException($"'{line}' is not a step for the global map. See {nameof(WorldStage)}.{nameof(Do)}.");
        }
    }

    /// <summary>Returns the index of a city by its name.</summary>
    int IndexOf(string name)
    {
        for (var i = 0; i < cities!.ChildCount; i++)
            if (cities.Children[i].Name == name) return i;
        throw new FormatException($"The global map has no city '{name}'.");
    }

    /// <summary>Returns the two cities of a line, beginning with the given one.</summary>
    static Int2 EndsFrom(CityLine line, int city) => line.startIdx == city ? new(city, line.endIdx) : new(city, line.startIdx);

    /// <summary>
    /// Finds the route with the fewest lines between two cities. Each element of the result is one line, given by its two cities.
    /// </summary>
    static List<Int2> FindRoute(GlobalMapData map, int from, int to)
    {
        // A breadth-first search, which remembers for each city the city before it on the shortest route.
        var previousCities = new Dictionary<int, int> { [from] = from };
        var citiesToVisit = new Queue<int>([from]);
        while (citiesToVisit.TryDequeue(out var city) && city != to)
        {
            foreach (var line in map.cityLines)
            {
                if (line.startIdx != city && line.endIdx != city) continue;
                var neighbour = EndsFrom(line, city).Y;
                if (previousCities.TryAdd(neighbour, city)) citiesToVisit.Enqueue(neighbour);
            }
        }

        // Follow the route back from its end. The first city has itself as its previous city.
        List<Int2> route = [];
        for (var city = to; previousCities.TryGetValue(city, out var previous) && previous != city; city = previous)
            route.Insert(0, new(previous, city));
        return route;
    }

    /// <summary>Places the troop on a route, and turns it in the direction of the route.</summary>
    void PlaceTroop(GlobalMapData map, List<Int2> route)
    {
        if (troop == null) return;
        // Join the points of all lines. Lines are stored in one direction only, so some have to be reversed.
        List<Vector2> path = [];
        foreach (var (from, to) in route)
        {
            var line = map.cityLines.Find(line =>
                (line.startIdx == from && line.endIdx == to) || (line.startIdx == to && line.endIdx == from))!;
            var points = line.line.GetDetailPosition(scale: 1f)!;
            path.AddRange(line.startIdx == from ? points : Enumerable.Reverse(points));
        }
        if (path.Count < 2) return;

        var index = (int)(progress * (path.Count - 2));
        var position = path[index];
        var direction = path[index + 1] - position;
        troop.Object.SetActive(true);
        troop.Position = new(position.X, 0f, position.Y);
        troop.Rotation = Rotation.Euler(0f, MathF.Atan2(direction.X, direction.Y) * Maths.RadToDeg, 0f);
    }
}
