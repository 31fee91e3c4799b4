using System.Numerics;

namespace Trelm.Sample.Build;

/// <summary>
/// Models of three mountains, which have three summits each. The picture of the ground uses the same heights, so that its colours match the
/// models.
/// </summary>
static class Mountain
{
    /// <summary>Number of different mountains.</summary>
    public const int Looks = 3;

    /// <summary>Greatest distance from the centre of a mountain to its edge.</summary>
    public const float Reach = 14f;

    /// <summary>Positions of the summits of each mountain, relative to its centre.</summary>
    static readonly Vector2[][] summits =
    [
        [new(0, 0), new(4.5f, 2.5f), new(-4f, -3.5f)],
        [new(-1.5f, 1), new(3.8f, -3.2f), new(-2f, 5.5f)],
        [new(1, -1), new(-4.8f, 1.5f), new(3.2f, 4.2f)],
    ];

    /// <summary>Height of each of the three summits, and the radius of its slopes.</summary>
    static readonly float[] heights = [10.5f, 6.8f, 5.2f], widths = [11.5f, 7.5f, 6.2f];

    /// <summary>Returns the height of a mountain at a place relative to its centre.</summary>
    public static float Height(int look, Vector2 place)
    {
        // Each summit is the tip of a cone, and the highest of the three cones counts.
        var height = 0f;
        for (var i = 0; i < summits[look].Length; i++)
        {
            var away = place - summits[look][i];
            var angle = MathF.Atan2(away.Y, away.X);
            // Waves around the summit make the cone wider in some directions than in others.
            var widthFactor = 1f + 0.22f * MathF.Cos(angle * 3f + look * 2f + i) + 0.12f * MathF.Cos(angle * 5f + i * 4f);
            height = MathF.Max(height, heights[i] * (1f - away.Length() / (widths[i] * widthFactor)));
        }
        return height;
    }

    /// <summary>Makes the model of a mountain from a grid of triangles with equal sides.</summary>
    /// <param name="look">Index of the mountain, below <see cref="Looks"/>.</param>
    /// <param name="size">Factor for the size of the model.</param>
    public static Faces Make(int look, float size)
    {
        // The grid has this many rows on each side of the centre. The columns are more, because each row is shifted sideways.
        const int rows = 8, columns = rows * 3 / 2;
        // Length of the sides of the triangles.
        const float edge = 1.9f;
        // Distance between two rows, as a multiple of the edge. It is half the square root of 3, as in all triangles with equal sides.
        const float rowHeight = 0.866f;
        // The seed depends only on the look, so each mountain has the same shape in every build.
        var random = new Random(look + 5);
        var points = new Dictionary<(int, int), Vector3>();
        for (var row = -rows; row <= rows; row++)
            for (var column = -columns; column <= columns; column++)
            {
                // Each row is shifted by half an edge, so that the triangles have equal sides.
                var place = new Vector2((column + row * 0.5f) * edge, row * edge * rowHeight);
                // Move the point next to each summit exactly to the summit, which would be cut off otherwise. Move all others at random.
                var summit = summits[look].MinBy(top => (top - place).Length());
                var isSummit = (summit - place).Length() < edge * 0.55f;
                if (isSummit) place = summit;
                else place += new Vector2(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * edge * 0.5f;
                var height = Height(look, place);
                // Points beside the mountain lie a little below the ground, which hides the edge of the model.
                points[(column, row)] = new(place.X, height > 0.01f ? height * (0.93f + random.NextSingle() * 0.14f) : -0.1f, place.Y);
            }
        var model = new Faces();
        for (var row = -rows; row < rows; row++)
            for (var column = -columns; column < columns; column++)
            {
                Vector3 a = points[(column, row)], b = points[(column + 1, row)];
                Vector3 c = points[(column, row + 1)], d = points[(column + 1, row + 1)];
                Add(a, c, b);
                Add(b, c, d);
            }
        return model;

        // Adds a triangle if a part of it is above the ground.
        void Add(Vector3 a, Vector3 b, Vector3 c)
        {
            // The colour depends on the height and on chance. Larger mountains have more snow.
            var height = (a.Y + b.Y + c.Y) / 3f + (random.NextSingle() - 0.5f) * 1.1f;
            if (MathF.Max(a.Y, MathF.Max(b.Y, c.Y)) > 0f) model.Face(ColorAt(height * MathF.Sqrt(size)), a * size, b * size, c * size);
        }
    }

    /// <summary>Returns the colour of a triangle by its height, from grass to snow.</summary>
    static Color ColorAt(float height) => height switch
    {
        < 1.1f => new(0.482f, 0.518f, 0.333f),
        < 2.4f => new(0.525f, 0.51f, 0.372f),
        < 4.2f => new(0.541f, 0.506f, 0.388f),
        < 6.9f => new(0.596f, 0.569f, 0.494f),
        _ => new(0.902f, 0.882f, 0.824f),
    };
}
