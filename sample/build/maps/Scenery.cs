using System.Numerics;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Trelm.Sample.Build;

/// <summary>
/// Models of decorations, of which maps show hundreds. A source file contains a rule for each of them. For example,
/// {"Pines1": {"grove": 7, "seed": 2}} makes a grove of seven trees with the name "Pines1".
/// Each rule becomes a model and a template that shows it. A decoration covers one or more nodes, and can be turned in steps of 60 degrees.
/// </summary>
static class Scenery
{
    const string Body = ModelText.UsualMesh, UsualMaterial = "assets/modules/terrainsystem/renderresources/decoration.mat";

    /// <summary>Radius of the circle in which the trees on a node stand.</summary>
    const float GroveRadius = 2.3f;

    static readonly Color[] roofs = [Hex("#9E5940"), Hex("#8F4D3A"), Hex("#A66E4F"), Hex("#7D5743")];
    static readonly Color[] walls = [Hex("#E6D9BC"), Hex("#DCCAA6"), Hex("#EDE4CE")];

    /// <summary>Returns a model and a template for each rule in a source file.</summary>
    public static IEnumerable<SourceFile> AssetsOf(SourceFile source)
    {
        var root = SourceFile.OpenJson(source.Make()).Json;
        foreach (var rule in root.EnumerateObject())
        {
            var path = $"{source.Folder}/{rule.Name.ToLowerInvariant()}";
            // The model refers to no other asset. The template refers to a material in another bundle.
            yield return source with { Path = path + ".glb", Make = () => Make(rule.Value).ToGlb(), StandsAlone = true };
            yield return source with { Path = path + ".prefab", Make = () => Template(rule), StandsAlone = false };
        }
    }

    /// <summary>
    /// Makes the model for a rule, such as {"grove": 7, "seed": 2}. One member of the rule names the kind of the model, such as "grove" or
    /// "mountain". The other members change details. The kinds are tried in the order below.
    /// </summary>
    static Faces Make(JsonElement rule)
    {
        var random = new Random(Number("seed", 1));
        if (Number("grove", 0) is > 0 and var trees)
            return Grove(random, trees, Has("leafy"), Float("radius", GroveRadius), isFar: Has("far"));
        if (Number("village", 0) is > 0 and var houses) return Village(random, houses);
        if (Number("tufts", 0) is > 0 and var tufts) return Tufts(random, tufts);
        if (rule.TryGetProperty("mountain", out var look)) return Mountain.Make(look.GetInt32(), size: Float("size", 1f));
        if (rule.TryGetProperty("field", out var crop)) return Field(crop.GetInt32());
        if (rule.TryGetProperty("bridge", out var turn)) return Bridge(turn.GetSingle(), back: Float("back", 0f));
        if (Number("plinth", 0) is > 0 and var plinthLevel) return Landmarks.Plinth(plinthLevel);
        if (Number("city", 0) is > 0 and var cityLevel) return Landmarks.City(cityLevel);
        if (Has("counter")) return Landmarks.Counter();
        if (rule.TryGetProperty("mine", out var part)) return Mines.Make(part.GetString()!, random);
        if (rule.TryGetProperty("rails", out var rails)) return Mines.Rails(Points(rails));
        if (rule.TryGetProperty("square", out var radius)) return Square(radius.GetSingle());
        if (rule.TryGetProperty("sheet", out var side)) return Sheet(side.GetSingle());
        // A region is given by the centres of all regions, and by the index of its own centre.
        if (rule.TryGetProperty("region", out var centres)) return Campaign.Region(Points(centres), index: Number("of", 0));
        if (rule.TryGetProperty("way", out var ends)) return Campaign.Way(Points(ends));
        throw new InvalidDataException($"the rule '{rule}' describes no known decoration");

        bool Has(string name) => rule.TryGetProperty(name, out _);
        int Number(string name, int usual) => rule.TryGetProperty(name, out var value) ? value.GetInt32() : usual;
        float Float(string name, float usual) => rule.TryGetProperty(name, out var value) ? value.GetSingle() : usual;
        static Vector2[] Points(JsonElement list) =>
            [.. list.EnumerateArray().Select(point => new Vector2(point[0].GetSingle(), point[1].GetSingle()))];
    }

    /// <summary>Makes the template that shows a model.</summary>
    static byte[] Template(JsonProperty rule)
    {
        var material = rule.Value.TryGetProperty("material", out var own) ? own.GetString() : UsualMaterial;
        var template = new JsonObject
        {
            ["layer"] = "Vegetation",
            ["MeshRenderer"] = new JsonObject
            {
                ["Mesh"] = $"./{rule.Name.ToLowerInvariant()}.glb#{Body}",
                ["SharedMaterials"] = new JsonArray(material),
            },
        };
        if (rule.Value.TryGetProperty("grove", out _) && !rule.Value.TryGetProperty("far", out _))
        {
            // Let the trees fade while figures stand among them. Trees that are only seen from high above don't need this.
            template["MapTreeCtrl"] = new JsonObject();
            template["SphereCollider"] = new JsonObject { ["Radius"] = GroveRadius, ["IsTrigger"] = true, ["IsStill"] = true };
        }
        return JsonSerializer.SerializeToUtf8Bytes(template);
    }

    /// <summary>Makes a group of trees.</summary>
    /// <param name="random">Chooses the positions and sizes.</param>
    /// <param name="count">Number of trees.</param>
    /// <param name="leafy">True to let most of the trees be deciduous. All others are conifers.</param>
    /// <param name="radius">Radius of the group.</param>
    /// <param name="isFar">True for trees that are only seen from high above. They have fewer triangles.</param>
    static Faces Grove(Random random, int count, bool leafy, float radius, bool isFar)
    {
        const int sides = 6;
        var model = new Faces();
        var placed = new List<Vector2>();
        for (var tries = 0; placed.Count < count && tries < 60 * count; tries++)
        {
            var place = new Vector2(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * 2f * radius;
            // The trees stand in a circle, and keep a distance from each other.
            if (place.Length() > radius || placed.Exists(other => (other - place).Length() < 1.25f)) continue;
            placed.Add(place);
            float size = 0.72f + random.NextSingle() * 0.42f, turn = random.NextSingle();
            var foot = new Vector3(place.X, 0f, place.Y);
            // Returns the point of the trunk at a height.
            Vector3 Up(float height) => foot + new Vector3(0f, height * size, 0f);
            if (isFar)
            {
                // Only the crown is visible from high above. It consists of two parts.
                var isLeafy = leafy && random.Next(3) > 0;
                var lower = Hex(isLeafy ? "#56733B" : "#3F603B");
                model.Tube(Up(0.4f), radius: 0.98f * size, top: 0.42f * size, height: 1.5f * size, sides: 5, lower, turn);
                // One deciduous tree in seven has the colour of autumn.
                var upper = Hex(!isLeafy ? "#507645" : random.Next(7) == 0 ? "#A88645" : "#718C46");
                var upperRadius = (isLeafy ? 0.9f : 0.66f) * size;
                model.Tube(Up(isLeafy ? 1.4f : 1.7f), upperRadius, top: 0f, height: 1.4f * size, sides: 5, upper, turn + 0.5f);
                continue;
            }
            model.Tube(foot, radius: 0.14f, top: 0.12f, height: 0.8f * size, sides: 4, Hex("#5F4734"));
            if (leafy && random.Next(3) > 0)
            {
                // Make a deciduous tree, whose crown is widest in the middle. One tree in nine has the colour of autumn.
                var crown = random.Next(9) == 0 ? Hex("#A88645") : Hex("#718C46");
                model.Tube(Up(0.6f), radius: 0.55f * size, top: 0.95f * size, height: 0.7f * size, sides, Hex("#56733B"), turn);
                model.Tube(Up(1.3f), radius: 0.95f * size, top: 0.42f * size, height: 0.95f * size, sides, crown, turn, lid: crown);
            }
            else
            {
                // Make a conifer from three cones above each other.
                model.Tube(Up(0.45f), radius: 0.98f * size, top: 0.3f * size, height: 1.25f * size, sides, Hex("#3B5B39"), turn);
                model.Tube(Up(1.25f), radius: 0.76f * size, top: 0.2f * size, height: 1.1f * size, sides, Hex("#466B40"), turn + 0.5f);
                model.Tube(Up(2.05f), radius: 0.52f * size, top: 0f, height: 1.15f * size, sides, Hex("#567E48"), turn);
            }
        }
        return model;
    }

    /// <summary>
    /// Makes a village. Its houses stand along the six directions in which roads can leave it, and a hall with a flag stands between two of
    /// these.
    /// </summary>
    static Faces Village(Random random, int houses)
    {
        var model = new Faces();
        var hall = new Vector3(-3.5f, 0f, 2.9f);
        Hall(model, hall);
        // The places that are taken. The hall is long, so it takes three of them.
        var placed = new List<Vector3> { hall, hall + new Vector3(0f, 0f, 1.6f), hall - new Vector3(0f, 0f, 1.6f) };
        for (var tries = 0; placed.Count < houses + 3 && tries < 2000; tries++)
        {
            // Choose one of the six roads, a place along it, and the left (-1) or right (1) side of it. Larger villages are longer.
            var angle = AngleOf(random.Next(6));
            var side = random.Next(2) * 2 - 1;
            var onRoad = Around(angle, 3.6f + random.NextSingle() * (4f + houses * 0.18f));
            var place = onRoad + Around(angle + 90f, side * (1.9f + random.NextSingle() * 0.5f));
            // Keep away from other houses, and from all roads.
            if (placed.Exists(other => (other - place).Length() < 2.5f)) continue;
            if (Enumerable.Range(0, 6).Any(road => DistanceToRoad(place, road) < 1.7f)) continue;
            placed.Add(place);
            Home(model, place, turn: angle + random.Next(-8, 9), look: random.Next(4));
        }
        return model;

        // Returns the place at an angle and a distance from the centre.
        static Vector3 Around(float angle, float distance) => Vector3.Transform(new(0f, 0f, distance), Rotation.Euler(0f, angle, 0f));

        // Returns the angle at which one of the six roads leaves the village. Each leads to a neighbour of the node.
        static float AngleOf(int road) => 30f + 60f * road;

        // Returns the distance from a place to a road. The road begins at the centre of the village. If a place lies behind the centre,
        // seen from the road, this is the distance to the centre.
        static float DistanceToRoad(Vector3 place, int road)
        {
            var along = Around(AngleOf(road), 1f);
            return (place - along * MathF.Max(0f, Vector3.Dot(place, along))).Length();
        }
    }

    /// <summary>Adds a house with a chimney. Every second look also has an annexe.</summary>
    /// <param name="look">From 0 to 3. It chooses the colours and the length.</param>
    static void Home(Faces model, Vector3 foot, float turn, int look)
    {
        Vector3 At(float x, float y, float z) => foot + Vector3.Transform(new(x, y, z), Rotation.Euler(0f, turn, 0f));
        model.House(foot, new(1.25f, 0.95f, 1.7f + look * 0.15f), roof: 0.85f, walls[look % 3], roofs[look], turn);
        model.Box(At(0.32f, 1.1f, 0.35f), new(0.2f, 0.85f, 0.2f), Hex("#8B7A68"), turn);
        if (look % 2 == 1) model.House(At(0.8f, 0f, 0.15f), new(0.8f, 0.65f, 1f), roof: 0.5f, walls[(look + 1) % 3], roofs[look], turn);
    }

    /// <summary>Adds the village hall: a house with a tower and a flag in the colour of the owner.</summary>
    static void Hall(Faces model, Vector3 foot)
    {
        model.House(foot + new Vector3(0.1f, 0f, 0.8f), new(1.9f, 1.5f, 2.8f), roof: 1.2f, walls[2], roofs[1], turn: 0f);
        // The tower stands at one end of the house. It has a pointed roof, and on it a pole with the flag. The roof is turned by half a
        // side, so that its edges are parallel to the walls.
        model.Box(foot + new Vector3(0.1f, 0f, -1.2f), new(1.2f, 3.4f, 1.2f), walls[2], turn: 0f);
        model.Tube(foot + new Vector3(0.1f, 3.4f, -1.2f), radius: 1.05f, top: 0f, height: 1.5f, sides: 4, roofs[1], turn: 0.5f);
        model.Box(foot + new Vector3(0.1f, 4.6f, -1.2f), new(0.1f, 2f, 0.1f), Hex("#5A4331"), turn: 0f);
        // The colour of the flag is transparent. The shader replaces it with the colour of the owner.
        model.Box(foot + new Vector3(0.1f, 5.6f, -0.3f), new(0.05f, 0.95f, 1.7f), Hex("#FFFFFF00"), turn: 0f);
    }

    /// <summary>Makes a stone, two bushes and some tufts of grass.</summary>
    static Faces Tufts(Random random, int count)
    {
        var model = new Faces();
        for (var i = 0; i < count; i++)
        {
            var place = new Vector3(random.NextSingle() - 0.5f, 0f, random.NextSingle() - 0.5f) * 4.2f;
            var size = 0.6f + random.NextSingle() * 0.6f;
            var turn = random.NextSingle();
            // The first one is a stone, the next two are bushes, and all others are grass.
            if (i == 0) Add(radius: 0.34f, top: 0.2f, height: 0.26f, sides: 5, "#9B9582", lid: Hex("#9B9582"));
            else if (i < 3) Add(radius: 0.3f, top: 0.16f, height: 0.36f, sides: 5, "#5E7C42", lid: Hex("#7A9850"));
            else Add(radius: 0.11f, top: 0f, height: 0.42f, sides: 3, i % 4 == 0 ? "#C9B661" : "#8AA457", lid: null);

            void Add(float radius, float top, float height, int sides, string color, Color? lid) =>
                model.Tube(place, radius * size, top * size, height * size, sides, Hex(color), turn, lid);
        }
        return model;
    }

    /// <summary>
    /// Makes a field that covers a whole node. It consists of strips, which continue on neighbouring fields with the same crop.
    /// </summary>
    /// <param name="crop">Number of the crop, from 0 to 2. It sets the two colours of the strips.</param>
    static Faces Field(int crop)
    {
        const int strips = 8;
        // Distance from the centre of a node to its corners. The distance to its sides is 2.5.
        const float outer = 2.8867514f;
        var model = new Faces();
        Color[] colors = crop switch
        {
            0 => [Hex("#BFA75E"), Hex("#B09A54")],
            1 => [Hex("#8A9E50"), Hex("#7C9148")],
            _ => [Hex("#98835A"), Hex("#8A7650")],
        };
        // Returns half the width of the hexagon at a distance from its centre. The node has two sides along z, and pointed ends. Towards
        // these, half the width shrinks by the square root of 3 for each unit.
        static float Half(float z) => MathF.Min(2.5f, (outer - MathF.Abs(z)) * 1.7320508f);
        for (var i = 0; i < strips; i++)
        {
            float from = -outer + i * 2f * outer / strips, to = from + 2f * outer / strips;
            model.Face(colors[i % 2], new(-Half(from), 0f, from), new(-Half(to), 0f, to), new(Half(to), 0f, to), new(Half(from), 0f, from));
        }
        return model;
    }

    /// <summary>Makes the village square, where the roads meet. It has the colour of the roads.</summary>
    static Faces Square(float radius)
    {
        const int sides = 9;
        var model = new Faces();
        model.Face(Hex("#B9A77B"), [.. Enumerable.Range(0, sides).Select(Corner)]);
        return model;

        Vector3 Corner(int i) => Vector3.Transform(new(radius, 0f, 0f), Rotation.Euler(0f, i * 360f / sides, 0f));
    }

    /// <summary>Makes a bridge with railings.</summary>
    /// <param name="turn">Rotation around the vertical axis, in degrees.</param>
    /// <param name="back">Distance from the centre of the node to that of the bridge, against the direction of the road.</param>
    static Faces Bridge(float turn, float back)
    {
        var model = new Faces();
        // Returns a point in the middle of the bridge's length, at a distance from its centre line and at a height.
        Vector3 At(float x, float y) => Vector3.Transform(new(x, y, -back), Rotation.Euler(0f, turn, 0f));
        // The bridge is as long as two nodes.
        model.Box(At(0f, 0.12f), new(1.9f, 0.16f, 10f), Hex("#B89B6E"), turn);
        foreach (var side in (float[])[-0.95f, 0.95f]) model.Box(At(side, 0.2f), new(0.14f, 0.5f, 10f), Hex("#7B6146"), turn);
        return model;
    }

    /// <summary>Makes a flat white square with its centre at the origin.</summary>
    static Faces Sheet(float side)
    {
        var model = new Faces();
        var half = side / 2f;
        model.Face(Color.White, new(-half, 0f, -half), new(-half, 0f, half), new(half, 0f, half), new(half, 0f, -half));
        return model;
    }

    /// <summary>Returns the colour of a text such as "#9E5940".</summary>
    public static Color Hex(string text) => Color.TryParse(text, out var color) ? color : throw new FormatException(text);
}
