using System.Text.Encodings.Web;
using System.Text.Json;

namespace Trelm.Engine;

/// <summary>The file "bundle.json" inside a bundle, which lists its assets.</summary>
/// <param name="Name">The name of the bundle, as <see cref="BundleManifest"/> uses it.</param>
/// <param name="Scenes">True if the bundle contains scenes, which are loaded by name instead of as assets.</param>
/// <param name="Assets">The assets of the bundle, in the order in which <see cref="Bundle.AssetNames"/> returns them.</param>
sealed record BundleIndex(string Name, bool Scenes, List<AssetEntry> Assets)
{
    public const string FileName = "bundle.json";

    /// <summary>
    /// Reads the index from its JSON text. PERF: This does not use the JSON serialiser, because its first use takes so long that the first
    /// picture of the game would come later.
    /// </summary>
    public static BundleIndex Read(byte[] file)
    {
        var root = JsonDocument.Parse(file).RootElement;
        var assetList = root.GetProperty("assets");
        var assets = new List<AssetEntry>(assetList.GetArrayLength());
        foreach (var asset in assetList.EnumerateArray())
        {
            JsonElement? options = asset.TryGetProperty("options", out var found) ? found : null;
            assets.Add(new(Text(asset, "path")!, Text(asset, "kind")!, options, Text(asset, "name")));
        }
        var hasScenes = root.TryGetProperty("scenes", out var scenes) && scenes.GetBoolean();
        return new(Text(root, "name")!, hasScenes, assets);
    }

    /// <summary>Returns the index as JSON text.</summary>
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
                if (options is { } optionsValue)
                {
                    writer.WritePropertyName("options");
                    optionsValue.WriteTo(writer);
                }
                writer.WriteEndObject();
            }
            writer.WriteEndArray();
            writer.WriteEndObject();
        }
        return output.ToArray();
    }

    /// <summary>Returns a text member of a JSON object, or null if there is none.</summary>
    static string? Text(JsonElement owner, string name) => owner.TryGetProperty(name, out var value) ? value.GetString() : null;
}
