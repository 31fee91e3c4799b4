using System.Numerics;
using System.Text.Json;

namespace Trelm.Sample.Build;

/// <summary>
/// Makes glTF files from descriptions of models. A model is a tree of coloured shapes, with clips that rotate and move them:
/// {"parts": {"Hull": {"shape": "box", "size": [2, 1, 4], "color": "#556B2F", "position": [0, 1, 0],
///                     "parts": {"Turret": {"mesh": "Turret", ...}}}},
///  "clips": {"Aim": {"Turret": {"rotation": [[0, 0, 0, 0], [1, 0, 90, 0]]}}}}
/// Each keyframe of a clip consists of the time in seconds, and the values for x, y and z. In this example, the turret turns by
/// 90 degrees around the y axis within one second.
/// </summary>
static class ModelText
{
    /// <summary>Name of the mesh for all parts that name no other.</summary>
    public const string UsualMesh = "Body";

    /// <summary>
    /// Makes the binary glTF file for a description. If the model has clips or is marked as "skinned", bones move its shapes. Every part
    /// that a clip moves is a bone, and also every part without a shape. A part that names a mesh begins a new mesh, which also contains
    /// the parts below it.
    /// </summary>
    public static byte[] ToGlb(byte[] text)
    {
        var root = SourceFile.OpenJson(text).Json;
        var isSkinned = root.TryGetProperty("clips", out var clips) || root.TryGetProperty("skinned", out _);
        JsonProperty[] clipList = clips.ValueKind == JsonValueKind.Object ? [.. clips.EnumerateObject()] : [];
        var movedParts = clipList.SelectMany(clip => clip.Value.EnumerateObject()).Select(part => part.Name).ToHashSet();
        var model = new ModelWriter(isSkinned, movedParts);
        foreach (var part in root.GetProperty("parts").EnumerateObject()) AddPart(model, part, parent: -1, UsualMesh);
        // A channel is the rotation or the position of a part. Its value is a list of keyframes.
        foreach (var clip in clipList)
            foreach (var part in clip.Value.EnumerateObject())
                foreach (var channel in part.Value.EnumerateObject())
                    model.AddKeys(clip.Name, part.Name, channel.Name, [.. channel.Value.EnumerateArray().Select(Numbers)]);
        return model.Write();
    }

    /// <summary>Adds a part and all parts below it to the model.</summary>
    /// <param name="model">The model.</param>
    /// <param name="part">The name and description of the part.</param>
    /// <param name="parent">Index of the parent in the model, or -1 for a part without one.</param>
    /// <param name="mesh">Name of the mesh to which the part belongs, unless it names another.</param>
    static void AddPart(ModelWriter model, JsonProperty part, int parent, string mesh)
    {
        Vector3 size = Vector3.One, position = default, rotation = default;
        var taper = Vector2.One;
        var color = Color.White;
        var sides = 8;
        string? shape = null;
        JsonElement? below = null;
        foreach (var member in part.Value.EnumerateObject())
        {
            switch (member.Name)
            {
                case "shape": shape = member.Value.GetString(); break;
                case "size": size = Vector(member.Value); break;
                case "taper": taper = Numbers(member.Value) is [var x, var z] ? new(x, z) : new(member.Value.GetSingle()); break;
                case "sides": sides = member.Value.GetInt32(); break;
                case "position": position = Vector(member.Value); break;
                case "rotation": rotation = Vector(member.Value); break;
                case "color":
                    if (!Color.TryParse(member.Value.GetString(), out color))
                        throw new InvalidDataException($"'{member.Value}' is not a valid colour");
                    break;
                case "mesh": mesh = member.Value.GetString()!; break;
                case "parts": below = member.Value; break;
                default: throw new InvalidDataException($"the part '{part.Name}' has an unknown setting '{member.Name}'");
            }
        }
        var solid = shape is null ? null : Shape.Make(shape, size, taper, sides);
        var index = model.AddPart(part.Name, parent, position, Rotation.Euler(rotation), solid, color, mesh);
        if (below is { } parts)
            foreach (var child in parts.EnumerateObject()) AddPart(model, child, index, mesh);
    }

    static Vector3 Vector(JsonElement value) =>
        Numbers(value) is [var x, var y, var z]
            ? new(x, y, z)
            : throw new InvalidDataException($"'{value}' is not a list of three numbers");

    /// <summary>Returns the numbers of a list. Empty for any other value.</summary>
    static float[] Numbers(JsonElement value) =>
        value.ValueKind == JsonValueKind.Array ? [.. value.EnumerateArray().Select(number => number.GetSingle())] : [];
}
