using System.Numerics;

namespace Trelm.Sample.Build;

/// <summary>
/// Models for the snowy valley with the mines. The shader draws snow on them. Only the model of the pines contains snow itself.
/// </summary>
static class Mines
{
    static readonly Color rock = Scenery.Hex("#6F7780"), dark = Scenery.Hex("#555E68"), hole = Scenery.Hex("#12181C");
    static readonly Color timber = Scenery.Hex("#875C36"), plank = Scenery.Hex("#A87B48");
    static readonly Color iron = Scenery.Hex("#3A444C"), glass = Scenery.Hex("#FFC864"), ore = Scenery.Hex("#5B4A42");

    /// <summary>A transparent colour. The shader replaces it with the colour of the owner.</summary>
    static readonly Color owner = Scenery.Hex("#FFFFFF00");

    /// <summary>Makes a model by its name in the source files.</summary>
    public static Faces Make(string part, Random random) => part switch
    {
        "gate" => Gate(),
        "head frame" => HeadFrame(),
        "cart" => Cart(),
        "lamp" => Lamp(),
        "hut" => Hut(),
        "barricade" => Barricade(),
        "heap" => Heap(),
        "way home" => WayHome(),
        "stones" => Stones(random),
        "light" => Light(),
        "pines" => Pines(random),
        _ => throw new InvalidDataException($"there is no model '{part}' for mines"),
    };

    /// <summary>Makes a cliff with the entrance of a mine, which is framed with timber and faces the camera.</summary>
    static Faces Gate()
    {
        var model = new Faces();
        var random = new Random(4);
        // The cliff is a grid of triangles. The points of a row lie side by side along z. Row 0 is the foot of the cliff in front, and each
        // following row is farther from the camera. The columns are counted from the middle to both sides.
        const int columns = 12, rows = 9;
        const float edge = 2.3f;
        // The height of points a little below the ground, which hides the edge of the model.
        const float buried = -0.1f;
        var points = new Dictionary<(int, int), Vector3>();
        for (var row = 0; row <= rows; row++)
            for (var column = -columns; column <= columns; column++)
            {
                // Every other row is shifted by half an edge.
                float x = 1.6f - row * edge * 0.8f, z = (column + (row & 1) * 0.5f) * edge;
                // The cliff is steep in front, and gets lower towards both ends.
                var heightFactor = Maths.Clamp01(1.15f - MathF.Pow(MathF.Abs(z) / (columns * edge), 2f) * 1.2f);
                var height = row switch { 0 => buried, 1 => 6.6f, 2 => 9.4f, _ => 10.5f + MathF.Sin(row * 0.9f) * 3f };
                var y = height * heightFactor + (row > 0 ? (random.NextSingle() - 0.5f) * 3.4f * heightFactor : 0f);
                // Lead the last rows down to the ground.
                if (row >= rows - 1) y = MathF.Min(y, (rows - row) * 4f + buried);
                // Move the foot of the cliff back behind the entrance.
                if (MathF.Abs(z) < 3.4f && row == 0) x -= 1f;
                // Move each point a little at random, and bend both ends of the cliff towards the camera.
                points[(column, row)] = new(
                    x + (random.NextSingle() - 0.5f) * 0.9f + MathF.Abs(z) * 0.1f,
                    MathF.Max(y, buried),
                    z + (random.NextSingle() - 0.5f) * 0.9f);
            }
        for (var row = 0; row < rows; row++)
            for (var column = -columns; column < columns; column++)
            {
                Vector3 a = points[(column, row)], b = points[(column + 1, row)];
                Vector3 c = points[(column, row + 1)], d = points[(column + 1, row + 1)];
                // Divide the space between four points along its shorter diagonal, which depends on the shift of the row.
                var isShifted = (row & 1) == 1;
                foreach (var (i, j, k) in isShifted ? ((Vector3, Vector3, Vector3)[])[(a, d, c), (a, b, d)] : [(a, b, c), (b, d, c)])
                    model.Face(random.Next(3) == 0 ? dark : rock, i, k, j);
            }
        // Add the dark entrance with its frame and its lamps.
        model.Box(new(1.9f, 0f, 0f), new(1.6f, 5.2f, 5.6f), hole);
        foreach (var side in (float[])[-1f, 1f])
        {
            model.Box(new(3f, 0f, side * 3.1f), new(0.9f, 5.8f, 0.9f), timber);
            model.Box(new(4.9f, 0f, side * 3.2f), new(0.7f, 4.6f, 0.7f), timber);
            model.Box(new(3.9f, 4.5f, side * 3.2f), new(2.6f, 0.5f, 0.6f), plank);
            model.Box(new(5.4f, 3f, side * 3.2f), new(0.5f, 1f, 0.7f), glass);
        }
        model.Box(new(3f, 5.5f, 0f), new(1.1f, 1f, 7.8f), plank);
        model.Box(new(4.9f, 4.6f, 0f), new(0.8f, 0.7f, 7.4f), plank);
        return model;
    }

    /// <summary>Makes the pines on one node, with snow on their branches.</summary>
    static Faces Pines(Random random)
    {
        const int count = 7;
        Color low = Scenery.Hex("#48695E"), middle = Scenery.Hex("#527468"), white = Scenery.Hex("#C4CED2");
        var model = new Faces();
        var placed = new List<Vector2>();
        for (var tries = 0; placed.Count < count && tries < 400; tries++)
        {
            var place = new Vector2(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * 4.6f;
            // The pines stand in a circle, and keep a distance from each other.
            if (place.Length() > 2.3f || placed.Exists(other => (other - place).Length() < 1.25f)) continue;
            placed.Add(place);
            float size = 0.72f + random.NextSingle() * 0.42f, turn = random.NextSingle();
            // Returns the point of the trunk at a height.
            Vector3 Up(float height) => new(place.X, height * size, place.Y);
            // From the ground to the tip: the trunk, the lower branches, the snow on them, the upper branches, and the snow on these.
            model.Tube(Up(0f), radius: 0.14f, top: 0.12f, height: 0.8f * size, sides: 4, Scenery.Hex("#4E4038"));
            model.Tube(Up(0.45f), radius: 0.98f * size, top: 0.62f * size, height: 0.65f * size, sides: 6, low, turn);
            model.Tube(Up(1.1f), radius: 0.66f * size, top: 0.3f * size, height: 0.6f * size, sides: 6, white, turn);
            model.Tube(Up(1.35f), radius: 0.76f * size, top: 0.48f * size, height: 0.55f * size, sides: 6, middle, turn + 0.5f);
            model.Tube(Up(1.9f), radius: 0.52f * size, top: 0f, height: 1.3f * size, sides: 6, white, turn);
        }
        return model;
    }

    /// <summary>Makes the tower above the shaft of a mine. Its large wheel is visible from far away.</summary>
    static Faces HeadFrame()
    {
        var model = new Faces();
        foreach (var (x, z) in ((float, float)[])[(-2.4f, -2f), (-2.4f, 2f), (2.4f, -2f), (2.4f, 2f)])
            model.Beam(new(x, 0f, z), new(x * 0.35f, 12f, z * 0.5f), thick: 0.6f, timber);
        // Connect the four posts by beams at two heights. The posts lean inwards, so the beams are closer to the middle higher up. At the
        // top, the posts have come closer by 65% in x and by 50% in z, and the beams use a value between these.
        foreach (var y in (float[])[3.5f, 7.5f])
        {
            var spread = 1f - y / 12f * 0.62f;
            float x = 2.4f * spread, z = 2f * spread;
            model.Beam(new(-x, y, -z), new(-x, y, z), thick: 0.4f, plank);
            model.Beam(new(x, y, -z), new(x, y, z), thick: 0.4f, plank);
            // On the side that faces the camera, a diagonal beam leads to the next post, 3 units higher up.
            model.Beam(new(x, y, -z), new(2.2f * spread, y + 3f, z), thick: 0.3f, plank);
        }
        // Two slanting beams support the tower from the side.
        model.Beam(new(0.4f, 12f, 1f), new(0f, 0f, 8.4f), thick: 0.6f, timber);
        model.Beam(new(-0.4f, 12f, 1f), new(-1.6f, 0f, 8.4f), thick: 0.6f, timber);
        model.Box(new(0f, 11.8f, 0f), new(2.6f, 0.5f, 3f), plank);
        // Add the wheel, which faces the camera. Its rim has ten straight pieces, and every second corner has a spoke.
        const int corners = 10;
        for (var i = 0; i < corners; i++)
        {
            model.Beam(OnWheel(i, 2.5f), OnWheel(i + 1, 2.5f), thick: 0.5f, iron);
            if (i % 2 == 0) model.Beam(OnWheel(i, 0f), OnWheel(i, 2.4f), thick: 0.24f, iron);
        }
        // Add the mouth of the shaft between the posts: a low wall of stone, whose lid has the colour of a dark hole.
        model.Block(new(0f, 0f, 0f), radius: 2.4f, top: 2.1f, height: 0.6f, sides: 6, dark, turn: 0f, lid: hole);
        return model;

        // Returns the point of the wheel at a distance from its axle, in the direction of one of its corners.
        static Vector3 OnWheel(int corner, float distance)
        {
            var direction = Corner(corner, corners);
            return new(0.5f, 13.6f + direction.Z * distance, direction.X * distance);
        }
    }

    /// <summary>Makes a mine cart that is full of ore.</summary>
    static Faces Cart()
    {
        var model = new Faces();
        model.Box(new(0f, 0.25f, 0f), new(1f, 0.3f, 1.7f), iron);
        model.Box(new(0f, 0.5f, 0f), new(1.3f, 0.75f, 2f), Scenery.Hex("#6B5140"));
        model.Block(new(0f, 1.2f, 0f), radius: 0.75f, top: 0.2f, height: 0.5f, sides: 5, ore, turn: 0.3f);
        return model;
    }

    /// <summary>Makes a lamp on a wooden post.</summary>
    static Faces Lamp()
    {
        var model = new Faces();
        model.Box(default, new(0.2f, 2.3f, 0.2f), timber);
        model.Box(new(0.2f, 2.1f, 0f), new(0.6f, 0.16f, 0.2f), timber);
        model.Block(new(0.42f, 1.55f, 0f), radius: 0.3f, top: 0.3f, height: 0.5f, sides: 5, glass, turn: 0.5f, iron);
        return model;
    }

    /// <summary>Makes a miner's hut with a chimney and a lit window.</summary>
    static Faces Hut()
    {
        var model = new Faces();
        model.House(default, new(2.6f, 1.7f, 3.6f), roof: 1.5f, timber, Scenery.Hex("#5F4734"), turn: 0f);
        model.Box(new(0.8f, 1.6f, 0.9f), new(0.5f, 2.2f, 0.5f), dark);
        model.Box(new(1.3f, 0.7f, 0.5f), new(0.1f, 0.6f, 0.7f), glass);
        return model;
    }

    /// <summary>Makes a barricade of logs, with a shield and a board in the colour of its owner.</summary>
    static Faces Barricade()
    {
        var model = new Faces();
        for (var i = -3; i <= 3; i++)
        {
            // The logs stand in a row that is not quite straight, and have different heights.
            var foot = new Vector3(MathF.Abs(i) % 2 * 0.25f, 0f, i * 0.85f);
            var height = 1.7f + (i * i) % 3 * 0.3f;
            model.Block(foot, radius: 0.42f, top: 0.34f, height, sides: 5, i % 2 == 0 ? timber : plank, turn: i * 0.3f);
        }
        // A beam in front of the logs holds them together, and carries the shield. The shield and the board on top of the logs have the
        // colour of the owner. The board shows it from above, too.
        model.Box(new(0.5f, 0.7f, 0f), new(0.25f, 0.4f, 6.2f), timber);
        model.Box(new(0.72f, 0.6f, 0f), new(0.16f, 1f, 1.3f), owner);
        model.Box(new(0f, 2f, 0f), new(0.7f, 0.12f, 1.3f), owner);
        return model;
    }

    /// <summary>Makes two heaps of ore.</summary>
    static Faces Heap()
    {
        var model = new Faces();
        model.Block(default, radius: 3.2f, top: 1.2f, height: 1.6f, sides: 7, ore, turn: 0.2f);
        model.Block(new(1.6f, 0f, 2f), radius: 2f, top: 0.6f, height: 1.1f, sides: 6, Scenery.Hex("#6B5A50"), turn: 0.4f);
        return model;
    }

    /// <summary>Makes the gate through which players enter and leave the valley, with two flags in the colour of the owner.</summary>
    static Faces WayHome()
    {
        var model = new Faces();
        foreach (var side in (float[])[-1f, 1f])
        {
            model.Block(new(0f, 0f, side * 4f), radius: 1.4f, top: 1.1f, height: 5f, sides: 6, rock, turn: 0f);
            model.Box(new(0f, 5f, side * 4f), new(0.2f, 3f, 0.2f), timber);
            // The flag needs two faces, because a face is only visible from one side.
            foreach (var x in (float[])[0.05f, -0.05f])
            {
                var pole = side * 4f;
                Vector3[] cloth = [new(x, 6.6f, pole), new(x, 7.9f, pole), new(x, 7.7f, pole + 2f), new(x, 6.8f, pole + 2f)];
                model.Face(owner, x > 0f ? cloth : [.. cloth.Reverse()]);
            }
        }
        model.Box(new(0f, 4.4f, 0f), new(1f, 0.9f, 8.6f), plank);
        return model;
    }

    /// <summary>Makes a large stone and two small ones.</summary>
    static Faces Stones(Random random)
    {
        var model = new Faces();
        for (var i = 0; i < 3; i++)
        {
            var size = i == 0 ? 0.8f + random.NextSingle() * 0.6f : 0.35f + random.NextSingle() * 0.3f;
            var foot = new Vector3((random.NextSingle() - 0.5f) * 3.4f, 0f, (random.NextSingle() - 0.5f) * 3.4f);
            var color = i == 0 ? dark : rock;
            model.Block(foot, radius: size, top: size * 0.55f, height: size * 0.8f, sides: 5, color, turn: random.NextSingle());
        }
        return model;
    }

    /// <summary>Makes the light of a lamp on the snow. It consists of three flat discs, so that the brightness changes in steps.</summary>
    static Faces Light()
    {
        var model = new Faces();
        // Each disc has seven corners, which run clockwise from above. Adding the radius turns each disc by another angle.
        foreach (var (radius, strength) in ((float, float)[])[(1f, 0.16f), (0.66f, 0.2f), (0.34f, 0.28f)])
            model.Face(new Color(1f, 0.74f, 0.36f, strength), [.. Enumerable.Range(0, 7).Select(i => Corner(-(i + radius), 7) * radius)]);
        return model;
    }

    /// <summary>Makes two rails with sleepers along a line of points (x, z).</summary>
    public static Faces Rails(Vector2[] drawn)
    {
        // Distance of each rail from the middle of the line.
        const float gauge = 0.42f;
        // Distance between two sleepers.
        const float apart = 1.15f;
        var model = new Faces();
        var line = Line.Smooth(drawn, times: 3);
        // Distance from the start of the current piece of the line to the next sleeper.
        var toSleeper = 0f;
        for (var i = 0; i + 1 < line.Length; i++)
        {
            var way = line[i + 1] - line[i];
            var length = way.Length();
            var ahead = new Vector3(way.X, 0f, way.Y).Normalised();
            var side = new Vector3(ahead.Z, 0f, -ahead.X);
            Vector3 from = new(line[i].X, 0.16f, line[i].Y), to = new(line[i + 1].X, 0.16f, line[i + 1].Y);
            foreach (var away in (float[])[-gauge, gauge]) model.Beam(from + side * away, to + side * away, thick: 0.12f, iron);
            for (; toSleeper < length; toSleeper += apart)
            {
                // The sleepers lie a little lower than the rails.
                var middle = from + ahead * toSleeper - Vector3.UnitY * 0.08f;
                model.Beam(middle - side * 0.8f, middle + side * 0.8f, thick: 0.26f, timber);
            }
            toSleeper -= length;
        }
        return model;
    }

    /// <summary>Returns a corner of a regular polygon with the radius 1. The index can have a fraction.</summary>
    static Vector3 Corner(float i, int sides)
    {
        var (sin, cos) = MathF.SinCos(i * MathF.Tau / sides);
        return new(cos, 0f, sin);
    }
}
