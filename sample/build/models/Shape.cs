using System.Numerics;

namespace Trelm.Sample.Build;

/// <summary>
/// The triangles of a simple solid, such as a box, around the origin. Seen from outside, the corners of a triangle run clockwise.
/// </summary>
sealed class Shape
{
    public List<Vector3> Positions { get; } = [];
    public List<Vector3> Normals { get; } = [];
    public List<int> Triangles { get; } = [];

    /// <summary>The colour of each position, or empty if the whole shape has one colour.</summary>
    public List<Color> Colors { get; } = [];

    /// <summary>Makes a box, a tube or a ball.</summary>
    /// <param name="kind">"box", "tube" or "ball".</param>
    /// <param name="size">Width, height and depth.</param>
    /// <param name="taper">Width of the top compared to the bottom, in x and z. 0 gives a point.</param>
    /// <param name="sides">Number of sides of a tube or a ball.</param>
    public static Shape Make(string kind, Vector3 size, Vector2 taper, int sides)
    {
        var shape = new Shape();
        switch (kind)
        {
            // A box is a tube with four sides, which is turned by half a side so that the sides are parallel to the axes. The size of a
            // tube is measured from corner to corner, so multiply the length of a side by the square root of 2.
            case "box":
                shape.AddTube(4, size * new Vector3(MathF.Sqrt(2f), 1f, MathF.Sqrt(2f)), taper, smooth: false, turn: 0.5f);
                break;
            case "tube":
                shape.AddTube(sides, size, taper, smooth: true, turn: 0f);
                break;
            case "ball":
                shape.AddBall(sides, size);
                break;
            default: throw new InvalidDataException($"there is no shape '{kind}'; use box, tube or ball");
        }
        return shape;
    }

    /// <summary>Adds a tube with lids at both ends.</summary>
    /// <param name="sides">Number of sides.</param>
    /// <param name="size">Width, height and depth.</param>
    /// <param name="taper">Width of the top compared to the bottom, in x and z.</param>
    /// <param name="smooth">True to shade the sides as one round surface.</param>
    /// <param name="turn">Rotation around the vertical axis, in sides.</param>
    void AddTube(int sides, Vector3 size, Vector2 taper, bool smooth, float turn)
    {
        // Returns a corner of the tube. The corners are numbered around the axis. With a fraction, the point is between two corners.
        Vector3 Corner(float number, bool top)
        {
            var (sin, cos) = MathF.SinCos((number + turn) / sides * MathF.Tau);
            return new Vector3(cos * (top ? taper.X : 1f), top ? 1f : -1f, sin * (top ? taper.Y : 1f)) * size * 0.5f;
        }

        // Returns the direction in which the round surface faces at a corner.
        Vector3 Outward(float corner)
        {
            var foot = Corner(corner, top: false);
            // Around the tube, the surface has the direction from half a side before the corner to half a side behind it.
            var along = Corner(corner + 0.5f, top: false) - Corner(corner - 0.5f, top: false);
            var up = Corner(corner, top: true) - foot;
            // The cross product of two lines on the surface is at right angles to it, but can point into the tube.
            var normal = Vector3.Normalize(Vector3.Cross(along, up));
            // The axis of the tube runs through the origin, so the corner itself tells which side is outside.
            return Vector3.Dot(normal, foot with { Y = 0f }) < 0f ? -normal : normal;
        }

        for (var side = 0; side < sides; side++)
        {
            var foot = Corner(side, top: false);
            var nextFoot = Corner(side + 1, top: false);
            var nextTop = Corner(side + 1, top: true);
            var top = Corner(side, top: true);
            var flat = Vector3.Normalize(Vector3.Cross(top - foot, nextFoot - foot));
            AddFace(
                [foot, top, nextTop, nextFoot],
                smooth ? [Outward(side), Outward(side), Outward(side + 1), Outward(side + 1)] : [flat, flat, flat, flat]);
        }
        // Add the lids. Seen from above, the corners of the top run the other way round than those of the bottom.
        var corners = Enumerable.Range(0, sides);
        AddFace([.. corners.Select(side => Corner(sides - side, top: true))], [.. Enumerable.Repeat(Vector3.UnitY, sides)]);
        AddFace([.. corners.Select(side => Corner(side, top: false))], [.. Enumerable.Repeat(-Vector3.UnitY, sides)]);
    }

    /// <summary>Adds a ball, which consists of horizontal rings from the bottom to the top.</summary>
    void AddBall(int sides, Vector3 size)
    {
        var rings = Math.Max(2, sides / 2);
        Vector3 Point(int side, int ring)
        {
            var (sinAcross, cosAcross) = MathF.SinCos(side * MathF.Tau / sides);
            var (sinUp, cosUp) = MathF.SinCos(ring * MathF.PI / rings);
            // Because of rounding errors, the sine is not exactly 0 at the top. Set it to 0, so that all corners meet in one point.
            if (ring == rings) sinUp = 0f;
            return new(cosAcross * sinUp, -cosUp, sinAcross * sinUp);
        }
        for (var ring = 0; ring < rings; ring++)
            for (var side = 0; side < sides; side++)
            {
                // On a ball with the radius 1, each point is also its own normal. To stretch the ball, multiply the points by the size, and
                // divide the normals by it.
                Vector3[] corners = [Point(side, ring), Point(side, ring + 1), Point(side + 1, ring + 1), Point(side + 1, ring)];
                AddFace(
                    [.. corners.Select(corner => corner * size * 0.5f)],
                    [.. corners.Select(corner => Vector3.Normalize(corner / size))]);
            }
    }

    /// <summary>Adds a flat face with any number of corners. Triangles whose corners coincide are left out.</summary>
    void AddFace(ReadOnlySpan<Vector3> corners, ReadOnlySpan<Vector3> normals)
    {
        var first = Positions.Count;
        Positions.AddRange(corners);
        Normals.AddRange(normals);
        for (var i = 2; i < corners.Length; i++)
        {
            var hasArea = corners[0] != corners[i - 1] && corners[i - 1] != corners[i] && corners[i] != corners[0];
            if (hasArea) Triangles.AddRange([first, first + i - 1, first + i]);
        }
    }
}
