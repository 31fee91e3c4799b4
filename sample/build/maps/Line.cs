using System.Numerics;
using System.Text.Json.Nodes;
using Trelm.Map;

namespace Trelm.Sample.Build;

/// <summary>Functions for lines on the ground, which are lists of points (x, z).</summary>
static class Line
{
    /// <summary>The index with which <see cref="MapLines.AddPoint"/> adds a point to the end of a line.</summary>
    public const int AtEnd = -1;

    /// <summary>Smooths a line by cutting off its corners. Each round doubles the number of points.</summary>
    public static Vector2[] Smooth(Vector2[] points, int times)
    {
        for (; times > 0; times--)
        {
            var next = new List<Vector2> { points[0] };
            for (var i = 0; i + 1 < points.Length; i++)
            {
                next.Add(Vector2.Lerp(points[i], points[i + 1], 0.25f));
                next.Add(Vector2.Lerp(points[i], points[i + 1], 0.75f));
            }
            next.Add(points[^1]);
            points = [.. next];
        }
        return points;
    }

    /// <summary>Converts a line to the format of the map's assets.</summary>
    public static JsonObject ToJson(MapLines line)
    {
        return new() { ["positions"] = List(line.positions), ["dirs"] = List(line.dirs) };

        static JsonArray List(List<Vector2> points) =>
            new([.. points.Select(static point => new JsonArray(MathF.Round(point.X, 3), MathF.Round(point.Y, 3)))]);
    }

    /// <summary>Returns the distance from a place to a line.</summary>
    /// <param name="along">
    /// Position of the nearest point on the line, from 0 at its start to 1 at its end. All pieces of the line count as equally long.
    /// </param>
    public static float Distance(Vector2[] line, Vector2 place, out float along)
    {
        var best = float.PositiveInfinity;
        along = 0f;
        for (var i = 0; i + 1 < line.Length; i++)
        {
            var distance = Distance(line[i], line[i + 1], place, out var part);
            if (distance < best)
            {
                best = distance;
                along = (i + part) / (line.Length - 1);
            }
        }
        return best;
    }

    /// <summary>
    /// Returns the distance from a place to a straight line between two points. <paramref name="along"/> is the position of the nearest
    /// point on it, from 0 to 1.
    /// </summary>
    public static float Distance(Vector2 from, Vector2 to, Vector2 place, out float along)
    {
        var way = to - from;
        along = Maths.Clamp01(Vector2.Dot(place - from, way) / way.LengthSquared());
        return (from + way * along - place).Length();
    }
}
