using System.Numerics;
using System.Text.Json;
using System.Text.Json.Nodes;
using SkiaSharp;
using Trelm.Map;

namespace Trelm.Sample.Build;

/// <summary>
/// Makes the global map from an <see cref="IslandPlan"/>. "world.continent" becomes the picture of the ground "world.png", the lines
/// between the cities "world.asset", the template of all cities "world.prefab", and the template of the mountains, woods and fields
/// "world.land.prefab". Both templates contain others from the same folder.
/// </summary>
sealed class Continent
{
    /// <summary>
    /// The nodes of this map are this many times as large as those of an island. The plan and <see cref="Island"/> use the units of an
    /// island.
    /// </summary>
    const float Scale = 4f;

    /// <summary>Name of the player's city.</summary>
    const string Home = "Alderford";

    /// <summary>
    /// The kinds of lines that start at a city. The first row is for cities of level 1, the second one for level 2, and so on. "To" is the
    /// level of the cities to which the lines lead, and "Count" is the number of these lines. "Reach" is their greatest length, in the
    /// units of the plan. "Layer" is the layer of the map that contains them: Layer12 has all lines between cities of the levels 1 and 2.
    /// </summary>
    static readonly (int To, int Count, float Reach, CityLineLayer Layer)[][] links =
    [
        [(1, 1, 26f, CityLineLayer.Layer11), (2, 1, 47f, CityLineLayer.Layer12)],
        [(2, 2, 57f, CityLineLayer.Layer22), (3, 1, 82f, CityLineLayer.Layer23)],
        [(3, 2, 120f, CityLineLayer.Layer33), (4, 1, 175f, CityLineLayer.Layer34)],
        [(4, 2, 375f, CityLineLayer.Layer44)],
    ];

    /// <summary>The numbers of the sides to which a city can belong. OwnSide is the player's side.</summary>
    const int Nobody = 0, OwnSide = 1, Enemy = 2, Ally = 3;

    /// <summary>The names of the materials for cities, by the number of the side.</summary>
    static readonly string[] sides = ["nobody", "own", "enemy", "ally"];

    /// <summary>Beginnings for the names of cities.</summary>
    static readonly string[] nameStarts =
    [
        "Ald", "Har", "Grey", "Stone", "Salt", "Fen", "Ox", "North", "Mill", "Cold", "West", "Thorn", "East", "Far", "Sea",
        "Wind", "Ash", "Black", "Elm", "Raven", "High", "Lind", "Marsh", "Iron", "Red", "Win", "Long", "Swan", "King", "Bar",
    ];

    /// <summary>Endings for the names of cities.</summary>
    static readonly string[] nameEnds =
    [
        "ford", "row", "wick", "bury", "mouth", "ley", "ham", "brook", "mark", "by",
        "cliff", "gate", "holm", "ness", "stead", "port", "well", "haven", "ton", "burn",
    ];

    /// <summary>Options for importing the picture of the ground.</summary>
    static readonly JsonElement groundOptions = JsonDocument.Parse("""{ "Wrap": "Clamp", "Mips": true }""").RootElement;

    /// <summary>Options for importing the picture that <see cref="PaintKnownLand"/> paints.</summary>
    static readonly JsonElement knownOptions = JsonDocument.Parse("""{ "Wrap": "Clamp" }""").RootElement;

    readonly Island land;
    readonly Lazy<List<CityLine>> lines;

    /// <summary>The names of the cities, in the order of <see cref="Island.Villages"/>. The first one is the player's city.</summary>
    readonly string[] names;

    Continent(IslandPlan plan)
    {
        land = new(plan);
        lines = new(ConnectCities);
        var random = new Random((int)plan.seed);
        var used = new HashSet<string>();
        names = [.. land.Villages.Select((_, i) => i == 0 ? Home : MakeName(random, used))];
    }

    /// <summary>Returns the assets that are made from a plan.</summary>
    public static IEnumerable<SourceFile> AssetsOf(SourceFile source)
    {
        var text = SourceFile.OpenJson(source.Make());
        var continent = new Lazy<Continent>(() => new(text.Read<IslandPlan>(text.Json)!));
        var path = Path.ChangeExtension(source.Path, null);
        // Only the material refers to an asset in another bundle, which is its shader. All other assets stand alone.
        var file = source with { StandsAlone = true };
        yield return file with
        {
            Path = path + ".png",
            Make = () => IslandPicture.Paint(continent.Value.land),
            ImporterOptions = groundOptions,
        };
        // This picture tells the game where to draw clouds: the land below them is not known.
        yield return file with
        {
            Path = path + ".known.png",
            Make = () => continent.Value.PaintKnownLand(),
            ImporterOptions = knownOptions,
        };
        yield return source with { Path = path + ".mat", Make = () => Ground(text.Read<IslandPlan>(text.Json)!, Path.GetFileName(path)) };
        yield return file with { Path = path + ".asset", Make = () => continent.Value.Lines() };
        yield return file with { Path = path + ".land.prefab", Make = () => continent.Value.Land() };
        yield return file with { Path = path + ".prefab", Make = () => continent.Value.Template() };
    }

    /// <summary>
    /// Makes the material of the ground. The client does not load the nodes of this map, so the material tells the shader their position
    /// and size.
    /// </summary>
    static byte[] Ground(IslandPlan plan, string name)
    {
        var grid = new HexagonMap();
        grid.Init(new(plan.width, plan.height), Island.InnerRadius * Scale);
        return JsonSerializer.SerializeToUtf8Bytes(new JsonObject
        {
            ["shader"] = "assets/modules/terrainsystem/renderresources/continent.shader",
            ["_MainTex"] = $"./{name}.png",
            ["_WorldBounds"] = ToJson(new(grid.mapOrigin, 1f / grid.mapSize.X, 1f / grid.mapSize.Y)),
            ["_HexOrigin"] = ToJson(new(grid.transform.origin, 0f, 0f)),
            ["_HexToWorld"] = ToJson(grid.transform.m0.ToVector()),
            ["_HexFromWorld"] = ToJson(grid.transform.m1.ToVector()),
        });

        static JsonArray ToJson(Vector4 values) => new(values.X, values.Y, values.Z, values.W);
    }

    /// <summary>
    /// Paints how well the land is known: white inside, and black along the edges of the map, where the game draws clouds. The clouds reach
    /// in by varying distances, but keep away from cities.
    /// </summary>
    byte[] PaintKnownLand()
    {
        // Width and height of the picture in pixels.
        const int side = 256;
        // Greatest width of the clouds along the edges of the map, and width over which they fade out. A node is 5 units wide.
        const float greatestWidth = 28f, fadeWidth = 32f;
        Vector2 low = land.Grid.MapOrigin, size = land.Grid.MapSize;
        using var picture = new SKBitmap(new SKImageInfo(side, side, SKColorType.Rgba8888, SKAlphaType.Opaque));
        for (var y = 0; y < side; y++)
            for (var x = 0; x < side; x++)
            {
                // The first row of the picture has the greatest z.
                var place = low + new Vector2(x + 0.5f, side - 0.5f - y) / side * size;
                var edges = Vector2.Min(place - low, low + size - place);
                var toEdge = MathF.Min(edges.X, edges.Y);
                // The land around cities stays free of clouds. Larger cities keep more of it free.
                var toCity = land.Villages.Min(city => (city.Place - place).Length() - city.Level * 9f);
                // This is the width of the clouds at this place. It is negative in a city, where there are none.
                var cloudWidth = MathF.Min(greatestWidth * Noise.At(place, scale: 0.013f, seed: 12, octaves: 2), toCity);
                var known = (byte)(Maths.Clamp01((toEdge - MathF.Max(cloudWidth, 0f)) / fadeWidth) * 255f);
                picture.SetPixel(x, y, new(known, known, known));
            }
        return picture.Encode(SKEncodedImageFormat.Png, quality: 100).ToArray();
    }

    /// <summary>Makes the asset with the lines between the cities.</summary>
    byte[] Lines() => JsonSerializer.SerializeToUtf8Bytes(new JsonObject
    {
        ["type"] = nameof(GlobalMapData),
        ["cityLines"] = new JsonArray([.. lines.Value.Select(static line => new JsonObject
        {
            ["startIdx"] = line.startIdx,
            ["endIdx"] = line.endIdx,
            ["layer"] = line.layer.ToString(),
            ["line"] = Line.ToJson(line.line),
        })]),
    });

    /// <summary>Returns the numbers with three decimal places, which keeps the files short.</summary>
    static JsonArray Numbers(params ReadOnlySpan<float> values)
    {
        var list = new JsonArray();
        foreach (var value in values) list.Add(MathF.Round(value, 3));
        return list;
    }

    /// <summary>
    /// Connects each city by lines to the nearest cities, as <see cref="links"/> says for its level. For example, a city of level 1 is
    /// connected to the nearest other city of level 1 and to the nearest one of level 2, unless they are too far away.
    /// </summary>
    List<CityLine> ConnectCities()
    {
        var pairs = new OrderedDictionary<(int From, int To), CityLineLayer>();
        for (var from = 0; from < land.Villages.Count; from++)
            foreach (var (level, count, reach, layer) in links[land.Villages[from].Level - 1])
                foreach (var to in FindNearest(from, level, reach).Take(count))
                    // Put the lower index first, so that two cities that choose each other get only one line.
                    pairs.TryAdd((Math.Min(from, to), Math.Max(from, to)), layer);
        // DrawLine returns null for cities that no path connects. OfType leaves these out.
        return [.. pairs.AsParallel().AsOrdered().Select(pair => DrawLine(pair.Key.From, pair.Key.To, pair.Value)).OfType<CityLine>()];
    }

    /// <summary>Returns the cities of a level that are within reach of another city, from the nearest to the farthest.</summary>
    IEnumerable<int> FindNearest(int from, int level, float reach)
    {
        var place = land.Villages[from].Place;
        return Enumerable.Range(0, land.Villages.Count)
            .Where(to => to != from && land.Villages[to].Level == level)
            .Select(to => (City: to, Distance: (land.Villages[to].Place - place).Length()))
            .Where(found => found.Distance < reach)
            .OrderBy(static found => found.Distance)
            .Select(static found => found.City);
    }

    /// <summary>Makes the line between two cities, or returns null if no path connects them.</summary>
    CityLine? DrawLine(int from, int to, CityLineLayer layer)
    {
        // Use only every third node of the path, which makes the line smoother.
        const int every = 3;
        if (FindWay(land.Villages[from].Node, land.Villages[to].Node) is not { } way) return null;
        var line = new CityLine { startIdx = from, endIdx = to, layer = layer };
        // The line ends exactly at the city. Leave out a node next to the city, which would bend the end of the line.
        var cityIndex = way.Count - 1;
        for (var i = 0; i < cityIndex - 1; i += every) line.AddPoint(land.Grid.GetNodePosition(way[i]) * Scale, Line.AtEnd);
        line.AddPoint(land.Villages[to].Place * Scale, Line.AtEnd);
        return line;
    }

    /// <summary>
    /// Returns the nodes of the best path between two nodes, or null if there is none. The path avoids mountains and other cities, and only
    /// crosses water where this makes it much shorter.
    /// </summary>
    List<int>? FindWay(int from, int to)
    {
        var grid = land.Grid;
        var start = grid.GetNodePosition(from);
        var target = grid.GetNodePosition(to);
        var costs = new Dictionary<int, float> { [from] = 0f };
        var previous = new Dictionary<int, int>();
        // This is the A* algorithm: continue at the node with the lowest sum of its cost and the number of steps that are left at least.
        var queue = new PriorityQueue<int, float>([(from, 0f)]);
        while (queue.TryDequeue(out var node, out _) && node != to)
            foreach (var next in grid.GetNodeNeighbourIdxIter(node, startDir: 0))
            {
                var place = grid.GetNodePosition(next);
                // The cities at both ends of the path reach up to 12 units from their centres.
                var isOtherCity = land.Built[next] && MathF.Min((place - start).Length(), (place - target).Length()) > 12f;
                // The costs are added to 1 for the step itself. A little noise bends the lines.
                var waterCost = land.Land[next] && !land.River[next] ? 0f : 4f;
                var mountainCost = land.High[next] ? 6f : 0f;
                var cityCost = isOtherCity ? 5f : 0f;
                var cost = costs[node] + 1f + waterCost + mountainCost + cityCost + Noise.At(place, scale: 0.12f, seed: 50) * 0.5f;
                if (costs.TryGetValue(next, out var knownCost) && knownCost <= cost) continue;
                costs[next] = cost;
                previous[next] = node;
                queue.Enqueue(next, cost + (place - target).Length() / (2f * grid.InnerRadius));
            }
        if (!previous.ContainsKey(to)) return null;
        // Follow the path back from its end to its start.
        List<int> way = [to];
        while (way[^1] != from) way.Add(previous[way[^1]]);
        way.Reverse();
        return way;
    }

    /// <summary>Makes the template with the cities and their script.</summary>
    byte[] Template() => JsonSerializer.SerializeToUtf8Bytes(new JsonObject
    {
        ["template"] = "./frame.prefab",
        ["children"] = new JsonObject
        {
            ["Cities"] = new JsonObject
            {
                ["LuaBehaviour"] = new JsonObject { ["LuaPath"] = "Logic/Maps/Cities" },
                ["UILuaOutlet"] = new JsonObject { ["OutletInfos"] = Outlets() },
                ["children"] = Cities(),
            },
        },
    });

    /// <summary>
    /// Makes the template with the mountains, woods and fields. It is separate from the cities, because creating everything at once would
    /// take too long for one frame.
    /// </summary>
    byte[] Land()
    {
        var scenery = new JsonArray();
        foreach (var peak in land.Peaks)
            Put(scenery, $"mountain{peak.Look + 1}", peak.Place, turn: peak.Turn * 60f, Island.PeakSizes[peak.Size] * Scale);
        PlantWoods(scenery);
        PlantFields(scenery);
        return JsonSerializer.SerializeToUtf8Bytes(new JsonObject { ["children"] = scenery });
    }

    /// <summary>Adds a copy of a template to the scenery.</summary>
    static void Put(JsonArray scenery, string template, Vector2 place, float turn, float scale) => scenery.Add(new JsonObject
    {
        ["name"] = template,
        ["template"] = $"./{template}.prefab",
        ["layer"] = "WorldMap",
        ["position"] = Numbers(place.X * Scale, 0f, place.Y * Scale),
        ["rotation"] = Numbers(0f, turn, 0f),
        ["scale"] = Numbers(scale, scale, scale),
    });

    /// <summary>
    /// Adds the woods. Where a node and its six neighbours have trees, one large wood covers all seven. Every other node with trees gets a
    /// grove.
    /// </summary>
    void PlantWoods(JsonArray scenery)
    {
        const int nodesInWood = 7;
        var isCovered = new bool[land.Grid.Count];
        // Place all large woods first, and then the groves.
        foreach (var isLarge in (bool[])[true, false])
            for (var i = 0; i < land.Grid.Count; i++)
            {
                if (!land.Wood[i] || isCovered[i]) continue;
                var (column, row) = land.Grid.GetNodeCoord(i);
                var (q, r) = Hexagon.ROffsetToAxial(column, row);
                var place = land.Grid.GetNodePosition(i);
                // The noise changes slowly from node to node. It is divided into six steps, in which the two looks alternate.
                var look = 1 + (int)(Noise.At(place, scale: 0.02f, seed: 90) * 6f) % 2;
                // Turn the copies of a template differently, so that they don't look the same.
                var turn = (q + r) % 6 * 60f;
                // Only every seventh node can be the centre of a large wood. This formula chooses them so that large woods never overlap.
                var canBeCentre = (q + 5 * r) % nodesInWood == 0;
                if (!isLarge)
                {
                    Put(scenery, $"grove{look}", place, turn, Scale);
                }
                else if (canBeCentre && land.Grid.GetNodeNeighbourIdxIter(i, startDir: 0).Count(node => land.Wood[node]) == nodesInWood - 1)
                {
                    Put(scenery, $"wood{look}", place, turn, Scale);
                    isCovered[i] = true;
                    foreach (var node in land.Grid.GetNodeNeighbourIdxIter(i, startDir: 0)) isCovered[node] = true;
                }
            }
    }

    /// <summary>Adds fields around the cities. Noise leaves some nodes free, and gives neighbouring fields the same crop.</summary>
    void PlantFields(JsonArray scenery)
    {
        var taken = new HashSet<int>();
        foreach (var city in land.Villages)
        {
            // The fields lie in a ring around the city.
            float innerRadius = 5.5f + city.Level * 1.3f, outerRadius = 9f + city.Level * 2.2f;
            foreach (var node in land.NodesAround(city.Node, outerRadius))
            {
                var place = land.Grid.GetNodePosition(node);
                var isInCity = (place - city.Place).Length() < innerRadius;
                if (isInCity || !land.Land[node] || land.Wood[node] || land.High[node]) continue;
                if (land.ToRiver(place) < 3f || land.IsNearCoast(place, 4f)) continue;
                // Leave some nodes free by noise, and skip those that have a field already, because they are near two cities.
                if (Noise.At(place, scale: 0.12f, seed: 70) < 0.5f || !taken.Add(node)) continue;
                // The noise changes slowly from field to field. It is divided into nine steps, in which the three crops alternate.
                var crop = (int)(Noise.At(place, scale: 0.16f, seed: 75) * 9f) % 3;
                // Fields with different crops also have different directions.
                Put(scenery, $"field{crop + 1}", place, turn: crop * 60f, Scale);
            }
        }
    }

    /// <summary>Makes the objects of all cities. Each consists of its model, in the colour of its owner, and its name.</summary>
    JsonArray Cities()
    {
        var cities = new JsonArray();
        // The owners have a random sequence of their own, which is independent of the land and the names.
        var random = new Random((int)land.plan.seed + 3);
        for (var i = 0; i < land.Villages.Count; i++)
        {
            var (_, place, level) = land.Villages[i];
            // The first city is the player's own.
            var side = i == 0 ? OwnSide : SideOf(place, random);
            cities.Add(new JsonObject
            {
                ["name"] = names[i],
                ["position"] = Numbers(place.X * Scale, 0f, place.Y * Scale),
                ["children"] = new JsonObject
                {
                    ["Landmark"] = new JsonObject
                    {
                        ["template"] = $"./landmark{level}.prefab",
                        ["children"] = new JsonObject { ["Plinth"] = InColourOf(side), ["City"] = InColourOf(side) },
                    },
                    ["Label"] = new JsonObject
                    {
                        ["template"] = $"./label{level}.prefab",
                        ["children"] = LabelTexts(names[i], level, side),
                    },
                },
            });
        }
        return cities;

        static JsonObject InColourOf(int side) =>
            new() { ["MeshRenderer"] = new JsonObject { ["SharedMaterials"] = new JsonArray($"./{sides[side]}.mat") } };
    }

    /// <summary>
    /// Makes the list of the objects that the script of the cities uses: the camera, and for each level a list of the landmarks and one of
    /// the names. The script finds these lists by names such as "Landmarks1" and "Labels1".
    /// </summary>
    JsonArray Outlets()
    {
        var outlets = new JsonArray(new JsonObject { ["Name"] = "Camera", ["Objects"] = new JsonArray("World Camera:Camera") });
        // The array "links" has one entry for each level of cities.
        for (var level = 1; level <= links.Length; level++)
        {
            var cities = names.Where((_, i) => land.Villages[i].Level == level).ToArray();
            AddList(level, "Landmark", nameof(WorldMapLandmarkScale), cities);
            AddList(level, "Label", nameof(WorldMapCityLabelScale), cities);
        }
        return outlets;

        void AddList(int level, string child, string component, string[] cities) => outlets.Add(new JsonObject
        {
            ["Name"] = $"{child}s{level}",
            ["ExportType"] = "ListObject",
            ["Objects"] = new JsonArray([.. cities.Select(city => (JsonNode)$"Cities/{city}/{child}:{component}")]),
        });
    }

    /// <summary>Returns the settings of a city's name: its text, and the colour of the owner beside it.</summary>
    static JsonObject LabelTexts(string name, int level, int side)
    {
        // The names of capitals are written across the land, in capital letters with spaces between them.
        if (level == 4) return new() { ["Name"] = Text(string.Join(' ', name.ToUpperInvariant().ToCharArray())) };
        var color = side switch { OwnSide => "#E2A93B", Enemy => "#C2452D", Ally => "#4C8DB0", _ => "#D8D2BE" };
        return new()
        {
            ["Name"] = Text(name),
            ["Name/Side"] = new JsonObject { ["UIImage"] = new JsonObject { ["color"] = color } },
        };

        static JsonObject Text(string text) => new() { ["UILabel"] = new JsonObject { ["text"] = text } };
    }

    /// <summary>
    /// Chooses the side to which a city belongs. Cities that are close together often have the same owner, and the player's city has no
    /// enemies around it.
    /// </summary>
    int SideOf(Vector2 place, Random random)
    {
        // Within this distance of the player's city, three of four cities belong to allies.
        const float peacefulRadius = 82f;
        if ((place - land.plan.home).Length() < peacefulRadius) return random.Next(4) > 0 ? Ally : Nobody;
        // The noise changes slowly, so it divides the land into regions of enemies and allies. Between them, one city in four is hostile.
        return Noise.At(place, scale: 0.017f, seed: 77) switch
        {
            < 0.44f => Enemy,
            > 0.56f => Ally,
            _ => random.Next(4) == 0 ? Enemy : Nobody,
        };
    }

    /// <summary>Returns a name that no other city has.</summary>
    static string MakeName(Random random, HashSet<string> used)
    {
        string name;
        do name = nameStarts[random.Next(nameStarts.Length)] + nameEnds[random.Next(nameEnds.Length)];
        while (name == Home || !used.Add(name));
        return name;
    }
}
