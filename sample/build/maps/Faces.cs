using System.Numerics;

namespace Trelm.Sample.Build;

/// <summary>Builds a model from flat faces of one colour each. Seen from outside, the corners of a face run clockwise.</summary>
sealed class Faces
{
    /// <summary>The faces, by their colour.</summary>
    readonly Dictionary<Color, Shape> surfaces = [];

    /// <summary>The shapes that have a colour for each of their points.</summary>
    readonly List<Shape> painted = [];

    /// <summary>Returns the model as a binary glTF file.</summary>
    public byte[] ToGlb()
    {
        // The model has no bones, so no part of it is moved.
        var model = new ModelWriter(skinned: false, moved: new HashSet<string>());
        foreach (var (color, shape) in surfaces) AddPart(shape, color);
        // These shapes have a colour for each point, so the colour of the part is not used.
        foreach (var shape in painted) AddPart(shape, color: default);
        return model.Write();

        void AddPart(Shape shape, Color color) =>
            model.AddPart(name: "", parent: -1, position: default, Quaternion.Identity, shape, color, ModelText.UsualMesh);
    }

    /// <summary>Adds a shape that has a colour for each of its points.</summary>
    public void Add(Shape shape) => painted.Add(shape);

    /// <summary>Adds a flat face with any number of corners, which form a convex shape.</summary>
    public void Face(Color color, params ReadOnlySpan<Vector3> corners)
    {
        if (!surfaces.TryGetValue(color, out var shape))
        {
            shape = new();
            surfaces.Add(color, shape);
        }
        // The face consists of triangles that share its first corner. Its normal is the average of their normals.
        var normal = Vector3.Zero;
        for (var i = 2; i < corners.Length; i++) normal += Vector3.Cross(corners[i - 1] - corners[0], corners[i] - corners[0]);
        normal = normal.Normalised();
        var first = shape.Positions.Count;
        foreach (var corner in corners)
        {
            shape.Positions.Add(corner);
            shape.Normals.Add(normal);
        }
        for (var i = 2; i < corners.Length; i++) shape.Triangles.AddRange([first, first + i - 1, first + i]);
    }

    /// <summary>Adds a tube or a cone with flat sides. The bottom is open, and so is the top if there is no lid.</summary>
    /// <param name="foot">The centre of the bottom.</param>
    /// <param name="radius">Radius at the bottom.</param>
    /// <param name="top">Radius at the top, or 0 for a cone.</param>
    /// <param name="height">Height of the tube.</param>
    /// <param name="sides">Number of sides.</param>
    /// <param name="color">Colour of the sides.</param>
    /// <param name="turn">Rotation around the vertical axis, in sides: 0.5 turns the tube by half a side.</param>
    /// <param name="lid">Colour of the lid, or null for none.</param>
    public void Tube(Vector3 foot, float radius, float top, float height, int sides, Color color, float turn = 0f, Color? lid = null)
    {
        Vector3 At(int side, float distance, float y)
        {
            var (sin, cos) = MathF.SinCos((side + turn) * MathF.Tau / sides);
            return foot + new Vector3(cos * distance, y, sin * distance);
        }
        for (var i = 0; i < sides; i++)
        {
            if (top > 0f) Face(color, At(i, radius, 0f), At(i, top, height), At(i + 1, top, height), At(i + 1, radius, 0f));
            else Face(color, At(i, radius, 0f), At(i, 0f, height), At(i + 1, radius, 0f));
        }
        // Seen from above, the corners of a face run clockwise, so list those of the lid in the reverse order of the sides.
        if (lid is { } above) Face(above, [.. Enumerable.Range(0, sides).Select(i => At(sides - i, top, height))]);
    }

    /// <summary>
    /// Adds a tube or a cone like <see cref="Tube"/>, but always closes the top of a tube. If no colour is given for this lid, it has the
    /// colour of the sides.
    /// </summary>
    public void Block(Vector3 foot, float radius, float top, float height, int sides, Color color, float turn = 0f, Color? lid = null) =>
        Tube(foot, radius, top, height, sides, color, turn, top > 0f ? lid ?? color : null);

    /// <summary>Adds a square beam from one point to another.</summary>
    public void Beam(Vector3 from, Vector3 to, float thick, Color color)
    {
        // Find two directions at right angles to the beam and to each other. They lead from its middle to its sides. The first one is also
        // at right angles to an axis, which must not be parallel to the beam.
        var way = (to - from).Normalised();
        var isSteep = MathF.Abs(way.Y) > 0.9f;
        var side = Vector3.Cross(way, isSteep ? Vector3.UnitX : Vector3.UnitY).Normalised() * thick / 2f;
        var other = Vector3.Cross(way, side).Normalised() * thick / 2f;
        Vector3[] corners = [side + other, other - side, -side - other, side - other];
        for (var i = 0; i < 4; i++)
        {
            Vector3 a = corners[i], b = corners[(i + 1) % 4];
            Face(color, from + a, from + b, to + b, to + a);
        }
    }

    /// <summary>Adds a box without a bottom.</summary>
    /// <param name="foot">The centre of the bottom.</param>
    /// <param name="size">Width, height and depth.</param>
    /// <param name="color">Colour of all faces.</param>
    /// <param name="turn">Rotation around the vertical axis, in degrees.</param>
    public void Box(Vector3 foot, Vector3 size, Color color, float turn = 0f)
    {
        var rotation = Rotation.Euler(0f, turn, 0f);
        // Returns a corner of the box. For x and z, -1 and 1 are its sides. For y, 0 is the bottom and 1 the top.
        Vector3 At(float x, float y, float z) => foot + Vector3.Transform(new Vector3(x * 0.5f, y, z * 0.5f) * size, rotation);
        Face(color, At(-1, 0, -1), At(-1, 1, -1), At(1, 1, -1), At(1, 0, -1));
        Face(color, At(1, 0, -1), At(1, 1, -1), At(1, 1, 1), At(1, 0, 1));
        Face(color, At(1, 0, 1), At(1, 1, 1), At(-1, 1, 1), At(-1, 0, 1));
        Face(color, At(-1, 0, 1), At(-1, 1, 1), At(-1, 1, -1), At(-1, 0, -1));
        Face(color, At(-1, 1, -1), At(-1, 1, 1), At(1, 1, 1), At(1, 1, -1));
    }

    /// <summary>Adds a house: a box for the walls, and above it a gable roof whose ridge runs along z.</summary>
    /// <param name="foot">The centre of the bottom.</param>
    /// <param name="size">Width, height and depth of the walls.</param>
    /// <param name="roof">Height of the roof above the walls.</param>
    /// <param name="wall">Colour of the walls.</param>
    /// <param name="tiles">Colour of the roof.</param>
    /// <param name="turn">Rotation around the vertical axis, in degrees.</param>
    public void House(Vector3 foot, Vector3 size, float roof, Color wall, Color tiles, float turn)
    {
        // The roof is wider and longer than the walls by these factors.
        const float over = 1.18f, beyond = 1.12f;
        Box(foot, size, wall, turn);
        var rotation = Rotation.Euler(0f, turn, 0f);
        // Returns a point of the house. For x and z, -1 and 1 are the outer sides of the walls.
        Vector3 At(float x, float y, float z) => foot + Vector3.Transform(new(x * size.X * 0.5f, y, z * size.Z * 0.5f), rotation);
        // The roof begins a little below the top of the walls, so that no gap is visible.
        float eaves = size.Y - 0.06f, ridge = size.Y + roof;
        // Add the two slopes of the roof, and then the gables below its ends, which stay a little below the ridge.
        Face(tiles, At(-over, eaves, -beyond), At(-over, eaves, beyond), At(0, ridge, beyond), At(0, ridge, -beyond));
        Face(tiles, At(over, eaves, beyond), At(over, eaves, -beyond), At(0, ridge, -beyond), At(0, ridge, beyond));
        Face(wall, At(-1, size.Y, -1), At(0, size.Y + roof * 0.95f, -1), At(1, size.Y, -1));
        Face(wall, At(1, size.Y, 1), At(0, size.Y + roof * 0.95f, 1), At(-1, size.Y, 1));
    }
}
