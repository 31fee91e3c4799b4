using System.Numerics;
using System.Text.Json;

namespace Trelm.Sample.Build;

/// <summary>
/// Converts descriptions of models to glTF files. A model is a tree of coloured shapes, with clips that turn and move them:
/// {"parts": {"Hull": {"shape": "box", "size": [2, 1, 4], "color": "#556B2F", "position": [0, 1, 0],
///                     "parts": {"Turret": {"mesh": "Turret", ...}}}},
///  "clips": {"Aim": {"Turret": {"rotation": [[0, 0, 0, 0], [1, 0, 90, 0]]}}}}
/// </summary>
static class ModelText
{
    public const string UsualMesh = "Body";

    /// <summary>
    /// Converts a model. If it has clips or is marked as "skinned", its shapes are moved by bones: each part that a clip moves becomes a
    /// bone, and each part without a shape. A part that names a mesh begins a new one, which contains the parts below it, too.
    /// </summary>
    public static byte[] ToGlb(byte[] text)
    {
        var root = new AssetFile(new AssetEntry("", ""), text).Json;
        var isSkinned = root.TryGetProperty("clips", out var clips) || root.TryGetProperty("skinned", out _);
        JsonProperty[] clipList = clips.ValueKind == JsonValueKind.Object ? [.. clips.EnumerateObject()] : [];
        var movedParts = clipList.SelectMany(clip => clip.Value.EnumerateObject()).Select(part => part.Name).ToHashSet();
        var model = new ModelWriter(isSkinned, movedParts);
        foreach (var part in root.GetProperty("parts").EnumerateObject()) AddPart(model, part, parent: -1, UsualMesh);
        foreach (var clip in clipList)
            foreach (var part in clip.Value.EnumerateObject())
                foreach (var channel in part.Value.EnumerateObject())
                    model.AddKeys(clip.Name, part.Name, channel.Name, [.. channel.Value.EnumerateArray().Select(Numbers)]);
        return model.Write();
    }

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
                        throw new InvalidDataException($"'{member.Value}' is no colour");
                    break;
                case "mesh": mesh = member.Value.GetString()!; break;
                case "parts": below = member.Value; break;
                default: throw new InvalidDataException($"the part '{part.Name}' has '{member.Name}', which means nothing");
            }
        }
        var solid = shape is null ? null : Shape.Make(shape, size, taper, sides);
        var index = model.AddPart(part.Name, parent, position, Rotation.Euler(rotation), solid, color, mesh);
        if (below is { } parts)
            foreach (var child in parts.EnumerateObject()) AddPart(model, child, index, mesh);
    }

    static Vector3 Vector(JsonElement value) =>
        Numbers(value) is [var x, var y, var z] ? new(x, y, z) : throw new InvalidDataException($"'{value}' are not three numbers");

    static float[] Numbers(JsonElement value) =>
        value.ValueKind == JsonValueKind.Array ? [.. value.EnumerateArray().Select(number => number.GetSingle())] : [];
}
