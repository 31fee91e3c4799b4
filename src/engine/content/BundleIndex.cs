using System.Text.Json;
using System.Text.Json.Serialization;

namespace Trelm.Engine;

/// <summary>The file "bundle.json" of a bundle.</summary>
/// <param name="Name">The name under which records and manifest know the bundle.</param>
/// <param name="Scenes">Holds scenes, which are loaded by name and not as assets.</param>
/// <param name="Assets">In the order in which they are listed to others.</param>
sealed record BundleIndex(string Name, bool Scenes, List<AssetEntry> Assets)
{
    public const string FileName = "bundle.json";

    static readonly JsonSerializerOptions options = new(JsonSerializerDefaults.Web)
    {
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingDefault,
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = false,
        WriteIndented = true,
    };

    public static BundleIndex Read(ReadOnlySpan<byte> file)
    {
        var index = JsonSerializer.Deserialize<BundleIndex>(file, options);
        return index is { Name: not null, Assets: not null } ? index : throw new InvalidDataException("it needs a name and a list of assets");
    }

    public byte[] Write() => JsonSerializer.SerializeToUtf8Bytes(this, options);
}
