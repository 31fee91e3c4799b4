using System.Text.Encodings.Web;
using System.Text.Json;

namespace Trelm.Engine;

/// <summary>The file "bundle.json" of a bundle.</summary>
/// <param name="Name">The name under which records and manifest know the bundle.</param>
/// <param name="Scenes">Holds scenes, which are loaded by name and not as assets.</param>
/// <param name="Assets">In the order in which they are listed to others.</param>
sealed record BundleIndex(string Name, bool Scenes, List<AssetEntry> Assets)
{
    public const string FileName = "bundle.json";

    // by hand: the serialiser's first use would cost a good part of the time until the first picture
    public static BundleIndex Read(byte[] file)
    {
        var root = JsonDocument.Parse(file).RootElement;
        var assets = new List<AssetEntry>(root.GetProperty("assets").GetArrayLength());
        foreach (var asset in root.GetProperty("assets").EnumerateArray())
            assets.Add(new(Text(asset, "path")!, Text(asset, "kind")!, asset.TryGetProperty("options", out var options) ? options : null, Text(asset, "name")));
        return new(Text(root, "name")!, root.TryGetProperty("scenes", out var scenes) && scenes.GetBoolean(), assets);
    }

    public byte[] Write()
    {
        using var output = new MemoryStream();
        using (var writer = new Utf8JsonWriter(output, new() { Indented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping }))
        {
            writer.WriteStartObject();
            writer.WriteString("name", Name);
            if (Scenes) writer.WriteBoolean("scenes", true);
            writer.WriteStartArray("assets");
            foreach (var (path, kind, options, name) in Assets)
            {
                writer.WriteStartObject();
                writer.WriteString("path", path);
                writer.WriteString("kind", kind);
                if (name is not null) writer.WriteString("name", name);
                if (options is { } told)
                {
                    writer.WritePropertyName("options");
                    told.WriteTo(writer);
                }
                writer.WriteEndObject();
            }
            writer.WriteEndArray();
            writer.WriteEndObject();
        }
        return output.ToArray();
    }

    static string? Text(JsonElement owner, string name) => owner.TryGetProperty(name, out var value) ? value.GetString() : null;
}
