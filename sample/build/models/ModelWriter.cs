using System.Numerics;
using System.Runtime.InteropServices;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Trelm.Sample.Build;

/// <summary>
/// Writes a model as a binary glTF file. This format has right-handed coordinates, so all positions and rotations are mirrored in x.
/// </summary>
/// <param name="skinned">True if the parts of the model are moved by bones.</param>
/// <param name="moved">Names of the parts that clips move. They become bones even if they have a shape.</param>
sealed class ModelWriter(bool skinned, IReadOnlySet<string> moved)
{
    /// <summary>The numbers of the component types in the format.</summary>
    const int Float = 5126, UnsignedShort = 5123, UnsignedInt = 5125;

    readonly List<Part> parts = [];

    /// <summary>For each bone, the index of its part in <see cref="parts"/>.</summary>
    readonly List<int> bones = [];
    readonly OrderedDictionary<string, Surface> meshes = [];
    readonly Dictionary<string, JsonObject> clips = [];

    /// <summary>The binary part of the file, which contains all numbers.</summary>
    readonly MemoryStream binary = new();

    /// <summary>The lists in which the format describes the binary part: each accessor tells the type of the numbers in a view.</summary>
    readonly JsonArray views = [], accessors = [];

    /// <summary>Adds a part of the model and returns its index.</summary>
    /// <param name="parent">Index of the parent, which has to be added before, or -1 for a part without one.</param>
    /// <param name="position">Position relative to the parent.</param>
    /// <param name="rotation">Rotation relative to the parent.</param>
    /// <param name="shape">The shape that the part shows, or null for none.</param>
    /// <param name="color">Colour of the shape, unless the shape has its own colours.</param>
    /// <param name="mesh">Name of the mesh to which the shape is added.</param>
    public int AddPart(string name, int parent, Vector3 position, Quaternion rotation, Shape? shape, Color color, string mesh)
    {
        var local = Matrix.Place(position, rotation, Vector3.One);
        var world = parent < 0 ? local : parts[parent].World * local;
        // A shape that no clip moves needs no bone of its own. It is moved by the bone of its parent.
        var isBone = parent < 0 || shape is null || moved.Contains(name);
        if (isBone) bones.Add(parts.Count);
        parts.Add(new(name, parent, position, rotation, world, isBone ? bones.Count - 1 : parts[parent].Bone));
        if (shape is null) return parts.Count - 1;

        if (!meshes.TryGetValue(mesh, out var surface))
        {
            surface = new();
            meshes.Add(mesh, surface);
        }
        // The format has right-handed coordinates, so mirror the positions and normals. A vertex can be moved by up to four bones. Here,
        // the bone of the part moves it alone.
        var first = surface.Positions.Count;
        for (var i = 0; i < shape.Positions.Count; i++)
        {
            surface.Positions.Add(Mirrored(world.Point(shape.Positions[i])));
            surface.Colors.Add(shape.Colors.Count > 0 ? shape.Colors[i] : color);
            surface.Weights.Add(Vector4.UnitX);
            surface.Bones.AddRange([(ushort)parts[^1].Bone, 0, 0, 0]);
        }
        foreach (var normal in shape.Normals) surface.Normals.Add(Mirrored(world.Direction(normal)));
        // Seen from outside, the corners of a triangle run counter-clockwise in this format, so swap two of them.
        for (var i = 0; i < shape.Triangles.Count; i += 3)
            surface.Triangles.AddRange(first + shape.Triangles[i], first + shape.Triangles[i + 2], first + shape.Triangles[i + 1]);
        return parts.Count - 1;
    }

    /// <summary>Adds the keyframes of one part to a clip.</summary>
    /// <param name="channel">Either "rotation", in degrees, or "position".</param>
    /// <param name="keys">The keyframes of the clip: a time and three numbers each.</param>
    public void AddKeys(string clip, string part, string channel, float[][] keys)
    {
        var node = parts.FindIndex(known => known.Name == part);
        if (node < 0 || channel is not ("rotation" or "position") || keys.Any(key => key.Length != 4))
            throw new InvalidDataException(
                $"the clip '{clip}' cannot move '{part}': this must be a part of the model, "
                + "with \"rotation\" or \"position\" and four numbers in each key");
        if (!clips.TryGetValue(clip, out var animation))
        {
            animation = new() { ["name"] = clip, ["channels"] = new JsonArray(), ["samplers"] = new JsonArray() };
            clips.Add(clip, animation);
        }
        // In this format, a sampler contains the times and values of the keyframes, and a channel tells which node they move.
        var samplers = animation["samplers"]!.AsArray();
        float[] times = [.. keys.Select(key => key[0])];
        animation["channels"]!.AsArray().Add(new JsonObject
        {
            ["sampler"] = samplers.Count,
            ["target"] = new JsonObject { ["node"] = node, ["path"] = channel == "rotation" ? "rotation" : "translation" },
        });
        // The format has right-handed coordinates, so mirror the rotations and positions.
        samplers.Add(new JsonObject
        {
            ["input"] = Add<float>(times, "SCALAR", Float, times.Length, new JsonArray(times.Min()), new JsonArray(times.Max())),
            ["output"] = channel == "rotation"
                ? Add<Quaternion>([.. keys.Select(key => Mirrored(Rotation.Euler(key[1], key[2], key[3])))], "VEC4", Float, keys.Length)
                : Add<Vector3>([.. keys.Select(key => Mirrored(new Vector3(key[1], key[2], key[3])))], "VEC3", Float, keys.Length),
        });
    }

    /// <summary>Returns the finished file. If bones move the model, the file contains a node for each part, and the clips.</summary>
    public byte[] Write()
    {
        var nodes = new JsonArray();
        var roots = new JsonArray();
        var file = new JsonObject { ["asset"] = new JsonObject { ["version"] = "2.0" }, ["scene"] = 0, ["nodes"] = nodes };
        if (skinned)
        {
            // Each part becomes a node. The skin lists those that are bones, with the matrices from the model to each bone. The format has
            // right-handed coordinates, so the matrices are mirrored.
            for (var i = 0; i < parts.Count; i++)
            {
                nodes.Add(Node(i));
                if (parts[i].Parent < 0) roots.Add(i);
            }
            Matrix[] bindPoses = [.. bones.Select(part => Mirrored(BindPose(parts[part].World)))];
            file["skins"] = new JsonArray(new JsonObject
            {
                ["joints"] = new JsonArray([.. bones.Select(part => (JsonNode)part)]),
                ["inverseBindMatrices"] = Add<Matrix>(bindPoses, "MAT4", Float, bones.Count),
            });
        }
        // Each mesh is shown by a node of its own.
        for (var i = 0; i < meshes.Count; i++)
        {
            var body = new JsonObject { ["name"] = meshes.GetAt(i).Key, ["mesh"] = i };
            if (skinned) body["skin"] = 0;
            roots.Add(nodes.Count);
            nodes.Add(body);
        }
        file["scenes"] = new JsonArray(new JsonObject { ["nodes"] = roots });
        file["meshes"] = new JsonArray([.. meshes.Select(mesh => Mesh(mesh.Key, mesh.Value))]);
        if (clips.Count > 0) file["animations"] = new JsonArray([.. clips.Values]);
        file["buffers"] = new JsonArray(new JsonObject { ["byteLength"] = binary.Length });
        file["bufferViews"] = views;
        file["accessors"] = accessors;
        return Pack(JsonSerializer.SerializeToUtf8Bytes(file), binary.ToArray());
    }

    /// <summary>Writes a mesh to the binary part, and returns its description.</summary>
    JsonObject Mesh(string name, Surface surface)
    {
        var count = surface.Positions.Count;
        var min = surface.Positions.Aggregate(Vector3.Min);
        var max = surface.Positions.Aggregate(Vector3.Max);
        var attributes = new JsonObject
        {
            ["POSITION"] = Add<Vector3>(
                [.. surface.Positions], "VEC3", Float, count, new JsonArray(min.X, min.Y, min.Z), new JsonArray(max.X, max.Y, max.Z)),
            ["NORMAL"] = Add<Vector3>([.. surface.Normals], "VEC3", Float, count),
            ["COLOR_0"] = Add<Vector4>([.. surface.Colors], "VEC4", Float, count),
        };
        // "JOINTS_0" contains the bones that move each vertex, and "WEIGHTS_0" the share of each of these bones.
        if (skinned)
        {
            attributes["JOINTS_0"] = Add<ushort>([.. surface.Bones], "VEC4", UnsignedShort, count);
            attributes["WEIGHTS_0"] = Add<Vector4>([.. surface.Weights], "VEC4", Float, count);
        }
        var indices = Add<int>([.. surface.Triangles], "SCALAR", UnsignedInt, surface.Triangles.Count);
        return new()
        {
            ["name"] = name,
            ["primitives"] = new JsonArray(new JsonObject { ["attributes"] = attributes, ["indices"] = indices }),
        };
    }

    /// <summary>Returns a part of the model as a node of the glTF file.</summary>
    JsonObject Node(int partIndex)
    {
        // The x axis of the format points in the opposite direction, so mirror the part.
        var part = parts[partIndex];
        var position = Mirrored(part.Position);
        var rotation = Mirrored(part.Rotation);
        var node = new JsonObject
        {
            ["name"] = part.Name,
            ["translation"] = new JsonArray(position.X, position.Y, position.Z),
            ["rotation"] = new JsonArray(rotation.X, rotation.Y, rotation.Z, rotation.W),
        };
        var children = Enumerable.Range(0, parts.Count).Where(other => parts[other].Parent == partIndex);
        if (children.Any()) node["children"] = new JsonArray([.. children.Select(other => (JsonNode)other)]);
        return node;
    }

    /// <summary>Adds numbers to the binary part of the file, aligned to four bytes, and returns the index of their accessor.</summary>
    /// <param name="type">What the numbers form, in the words of the format: "SCALAR", "VEC3", "VEC4" or "MAT4".</param>
    /// <param name="component">The type of a single number, as one of the constants above.</param>
    /// <param name="count">Number of scalars, vectors or matrices.</param>
    /// <param name="min">The smallest values, which the format requires for positions and times.</param>
    /// <param name="max">The greatest values, which the format requires for positions and times.</param>
    int Add<T>(ReadOnlySpan<T> values, string type, int component, int count, JsonArray? min = null, JsonArray? max = null)
        where T : unmanaged
    {
        while (binary.Length % 4 != 0) binary.WriteByte(0);
        var bytes = MemoryMarshal.AsBytes(values);
        var accessor = new JsonObject { ["bufferView"] = views.Count, ["componentType"] = component, ["count"] = count, ["type"] = type };
        if (min is not null)
        {
            accessor["min"] = min;
            accessor["max"] = max;
        }
        views.Add(new JsonObject { ["buffer"] = 0, ["byteOffset"] = binary.Length, ["byteLength"] = bytes.Length });
        binary.Write(bytes);
        accessors.Add(accessor);
        return accessors.Count - 1;
    }

    /// <summary>Returns the file that consists of a JSON part and a binary part.</summary>
    static byte[] Pack(byte[] json, byte[] data)
    {
        // Both parts of the file are filled up to a multiple of four bytes.
        var jsonSize = (json.Length + 3) / 4 * 4;
        var dataSize = (data.Length + 3) / 4 * 4;
        using var output = new MemoryStream();
        using var writer = new BinaryWriter(output);
        // The file begins with 12 bytes: the name and version of the format, and the length of the file. Each part follows after another 8
        // bytes with its length and type.
        writer.Write("glTF"u8);
        writer.Write(2);
        writer.Write(12 + 8 + jsonSize + 8 + dataSize);
        writer.Write(jsonSize);
        writer.Write("JSON"u8);
        writer.Write(json);
        for (var i = json.Length; i < jsonSize; i++) writer.Write((byte)' ');
        writer.Write(dataSize);
        writer.Write("BIN\0"u8);
        writer.Write(data);
        for (var i = data.Length; i < dataSize; i++) writer.Write((byte)0);
        return output.ToArray();
    }

    static Vector3 Mirrored(Vector3 value) => new(-value.X, value.Y, value.Z);
    static Quaternion Mirrored(Quaternion value) => new(value.X, -value.Y, -value.Z, value.W);

    /// <summary>
    /// Returns the inverse of a matrix. The format requires that its last row is exactly 0, 0, 0, 1, which rounding errors can prevent, so
    /// the row is set to these values.
    /// </summary>
    static Matrix BindPose(in Matrix world)
    {
        var pose = world.Inverse();
        return new(pose.Column0 with { W = 0f }, pose.Column1 with { W = 0f }, pose.Column2 with { W = 0f }, pose.Column3 with { W = 1f });
    }

    /// <summary>Mirrors a matrix in x on both sides: in the space from which it leads, and in the space to which it leads.</summary>
    static Matrix Mirrored(Matrix value) => new(
        value.Column0 * new Vector4(1f, -1f, -1f, -1f), value.Column1 * new Vector4(-1f, 1f, 1f, 1f),
        value.Column2 * new Vector4(-1f, 1f, 1f, 1f), value.Column3 * new Vector4(-1f, 1f, 1f, 1f));

    /// <summary>A part of the model.</summary>
    /// <param name="World">The matrix from the part to the model.</param>
    /// <param name="Bone">Index of the bone that moves this part.</param>
    sealed record Part(string Name, int Parent, Vector3 Position, Quaternion Rotation, Matrix World, int Bone);

    /// <summary>The vertices and triangles of one mesh.</summary>
    sealed class Surface
    {
        public readonly List<Vector3> Positions = [], Normals = [];
        public readonly List<Vector4> Colors = [], Weights = [];
        public readonly List<ushort> Bones = [];
        public readonly List<int> Triangles = [];
    }
}
