using System.Numerics;

namespace Trelm.Sample.Build;

/// <summary>
/// Models of the cities on the global map, which look like toys on a table. Each consists of a flat plinth, and the city itself, which the
/// game tilts back when the camera rises.
/// </summary>
static class Landmarks
{
    static readonly Color stone = Scenery.Hex("#CFC3A4"), light = Scenery.Hex("#E6D9BC"), shade = Scenery.Hex("#A99C80");
    static readonly Color earth = Scenery.Hex("#B1A075"), pole = Scenery.Hex("#5A4331");

    /// <summary>A transparent colour. The shader replaces it with the colour of the owner.</summary>
    static readonly Color owner = Scenery.Hex("#FFFFFF00");

    static readonly Color[] roofs = [Scenery.Hex("#9E5940"), Scenery.Hex("#8F4D3A"), Scenery.Hex("#A66E4F"), Scenery.Hex("#7D5743")];
    static readonly Color[] walls = [Scenery.Hex("#E6D9BC"), Scenery.Hex("#DCCAA6"), Scenery.Hex("#EDE4CE")];

    /// <summary>Returns the radius of a city by its level.</summary>
    public static float Radius(int level) => level switch { 1 => 7.5f, 2 => 10f, 3 => 13.5f, _ => 18f };

    /// <summary>Makes the base of a city: a hexagon of earth with a rim in the colour of the owner.</summary>
    public static Faces Plinth(int level)
    {
        var model = new Faces();
        var r = Radius(level);
        model.Block(default, radius: r + 1.5f, top: r + 1.2f, height: 0.7f, sides: 6, owner, turn: 0.5f);
        model.Block(new(0f, 0.7f, 0f), radius: r - 0.1f, top: r - 0.4f, height: 0.5f, sides: 6, earth, turn: 0.5f);
        return model;
    }

    /// <summary>Adds a pole with a flag in the colour of the owner.</summary>
    static void Flag(Faces model, Vector3 foot, float high, float size)
    {
        model.Box(foot, new(0.35f, high, 0.35f), pole);
        // The flag needs two faces, because a face is only visible from one side.
        foreach (var side in (float[])[0.1f, -0.1f])
        {
            // Returns a point of the flag by its distances from the top of the pole: downwards, and away from the pole.
            Vector3 At(float down, float away) => foot + new Vector3(side, high - down * size, away * size);
            Vector3[] cloth = [At(0.75f, 0f), At(0f, 0f), At(0.12f, 1.35f), At(0.62f, 1.35f)];
            model.Face(owner, side > 0f ? cloth : [.. cloth.Reverse()]);
        }
    }

    /// <summary>Adds a tower with a pointed roof, or with a flat top if no colour for the roof is given.</summary>
    static void Tower(Faces model, Vector3 foot, float radius, float high, Color wall, Color? roof, int sides = 6)
    {
        model.Block(foot, radius, top: radius * 0.9f, high, sides, wall, turn: 0.5f);
        var end = foot + new Vector3(0f, high, 0f);
        if (roof is { } tiles) model.Block(end, radius: radius * 1.3f, top: 0f, height: radius * 2f, sides, tiles, turn: 0.5f);
        else model.Block(end, radius: radius * 1.2f, top: radius * 1.2f, height: radius * 0.5f, sides, light, turn: 0.5f, lid: shade);
    }

    /// <summary>Returns a corner of a hexagon.</summary>
    static Vector3 Corner(int i, float radius)
    {
        var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.PI / 3f);
        return new Vector3(cos, 0f, sin) * radius;
    }

    /// <summary>Adds a hexagonal town wall. If it has a gate, there is a gap on the side that faces the camera.</summary>
    static void Wall(Faces model, float radius, float high, float thick, bool gate)
    {
        for (var i = 0; i < 6; i++)
        {
            Vector3 from = Corner(i, radius), to = Corner(i + 1, radius), side = to - from;
            var turn = MathF.Atan2(side.X, side.Z) * 180f / MathF.PI;
            // The last side is the one towards the positive x, where the camera stands.
            var facesCamera = i == 5;
            if (gate && facesCamera)
            {
                // Build a short wall at each end of this side, which leaves 24% of its length free for the gate.
                model.Box(from + side * 0.19f, new(thick, high, side.Length() * 0.38f), stone, turn);
                model.Box(from + side * 0.81f, new(thick, high, side.Length() * 0.38f), stone, turn);
                continue;
            }
            model.Box((from + to) / 2f, new(thick, high, side.Length()), stone, turn);
        }
    }

    /// <summary>Adds houses at random places between two distances from the centre. A street to the centre stays free.</summary>
    /// <param name="model">The model of the city.</param>
    /// <param name="seed">Seed for the random places.</param>
    /// <param name="count">Number of houses.</param>
    /// <param name="from">Least distance from the centre.</param>
    /// <param name="to">Greatest distance from the centre.</param>
    /// <param name="size">Factor for the size of the houses.</param>
    static void Houses(Faces model, int seed, int count, float from, float to, float size)
    {
        var random = new Random(seed);
        var placed = new List<Vector2>();
        for (var tries = 0; placed.Count < count && tries < 900; tries++)
        {
            var place = new Vector2(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * 2f * to;
            var isOnStreet = place.X > 0f && MathF.Abs(place.Y) < size * 0.75f;
            if (place.Length() < from || place.Length() > to || isOnStreet) continue;
            // Leave room for the houses that stand already.
            if (placed.Exists(other => (other - place).Length() < size * 1.95f)) continue;
            placed.Add(place);
            // The look is a random number that chooses the colours of the walls and the roof.
            var look = random.Next(4);
            // Turn the house along a circle around the centre, as in an old town.
            var turn = MathF.Atan2(-place.Y, place.X) * 180f / MathF.PI + random.Next(-9, 9);
            var wallSize = new Vector3(1.15f, 1f, 1.65f) * size;
            model.House(new(place.X, 0f, place.Y), wallSize, roof: size * 0.85f, walls[look % 3], roofs[look], turn);
        }
    }

    /// <summary>Makes the model of a city by its level, from a village to a capital with a citadel.</summary>
    public static Faces City(int level)
    {
        var model = new Faces();
        switch (level)
        {
            // A village with a hall.
            case 1:
                Houses(model, seed: 3, count: 5, from: 3.4f, to: 5.4f, size: 1.75f);
                model.House(new(-0.6f, 0f, 0.4f), new(2.6f, 2.3f, 4f), roof: 1.9f, walls[2], roofs[1], turn: 0f);
                Flag(model, new(-0.6f, 0f, -2.2f), high: 9f, size: 3.2f);
                break;
            // A town with a hall and a tower beside it.
            case 2:
                Houses(model, seed: 5, count: 9, from: 4.2f, to: 7.6f, size: 1.8f);
                model.House(new(-0.5f, 0f, 1.4f), new(3f, 3f, 5f), roof: 2.2f, walls[2], roofs[1], turn: 0f);
                model.Box(new(-0.5f, 0f, -2f), new(2.6f, 7f, 2.6f), light);
                model.Block(new(-0.5f, 7f, -2f), radius: 2.4f, top: 0f, height: 3.4f, sides: 4, roofs[0], turn: 0.5f);
                Flag(model, new(-0.5f, 9.6f, -2f), high: 4.6f, size: 3.4f);
                break;
            // A city with a wall, and a great tower with a smaller one on top.
            case 3:
                Wall(model, radius: 11.6f, high: 2.6f, thick: 1f, gate: true);
                for (var i = 0; i < 6; i++) Tower(model, Corner(i, 11.6f), radius: 1.5f, high: 4.2f, stone, roof: null);
                Houses(model, seed: 8, count: 14, from: 4.9f, to: 9.4f, size: 1.75f);
                Tower(model, new(-1f, 0f, 0f), radius: 3.3f, high: 7.5f, light, roof: null, sides: 8);
                Tower(model, new(-1f, 7.5f, 0f), radius: 2f, high: 4f, light, roofs[0], sides: 8);
                Flag(model, new(-1f, 14.6f, 0f), high: 5f, size: 4.2f);
                break;
            // A capital with a wall and a citadel.
            default:
                Wall(model, radius: 16f, high: 3.2f, thick: 1.2f, gate: true);
                for (var i = 0; i < 6; i++) Tower(model, Corner(i, 16f), radius: 2f, high: 5.4f, stone, roofs[i % 2]);
                Houses(model, seed: 12, count: 24, from: 8f, to: 13.6f, size: 1.8f);
                // Build the citadel on its rock.
                model.Block(new(-1.5f, 0f, 0f), radius: 7.4f, top: 5.8f, height: 3.4f, sides: 7, shade, turn: 0f, lid: earth);
                foreach (var (x, z) in ((float, float)[])[(2.4f, 0f), (-3.4f, 3.6f), (-3.4f, -3.6f)])
                    Tower(model, new(x - 0.6f, 3.2f, z), radius: 1.6f, high: 5.2f, light, roofs[0]);
                Tower(model, new(-1.8f, 3.2f, 0f), radius: 3.1f, high: 10f, light, roof: null, sides: 8);
                Tower(model, new(-1.8f, 13.2f, 0f), radius: 2f, high: 4.4f, light, roofs[1], sides: 8);
                Flag(model, new(-1.8f, 21f, 0f), high: 6f, size: 5.2f);
                break;
        }
        return model;
    }

    /// <summary>Makes the counter of a troop that travels between cities: a toy tank on a hexagonal base.</summary>
    public static Faces Counter()
    {
        var model = new Faces();
        Color hull = Scenery.Hex("#8B995A"), dark = Scenery.Hex("#39422A"), deck = Scenery.Hex("#A9B576");
        // The base is dark below, and has the colour of the owner above.
        model.Block(default, radius: 8.2f, top: 8f, height: 0.8f, sides: 6, Scenery.Hex("#1B2521"), turn: 0f);
        model.Block(new(0f, 0.8f, 0f), radius: 7.3f, top: 6.9f, height: 1.2f, sides: 6, owner, turn: 0f);
        // The tank consists of two tracks, the hull, the turret, a hatch in the colour of the owner, and the gun.
        foreach (var side in (float[])[-1f, 1f]) model.Box(new(side * 2.6f, 2f, 0f), new(1.5f, 1.8f, 8.4f), dark);
        model.Box(new(0f, 3f, 0f), new(6.4f, 1.5f, 8.8f), hull);
        model.Block(new(0f, 4.5f, -0.6f), radius: 3f, top: 2.4f, height: 2f, sides: 8, deck, turn: 0.5f, lid: deck);
        model.Block(new(0f, 6.5f, -0.6f), radius: 1.5f, top: 1.4f, height: 0.3f, sides: 6, owner, turn: 0.5f);
        model.Box(new(0f, 5.1f, 4.4f), new(1f, 1f, 6.4f), dark);
        return model;
    }
}
