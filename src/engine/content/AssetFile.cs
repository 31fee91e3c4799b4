using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;
using System.Text.Unicode;

namespace Trelm.Engine;

/// <summary>A file from which an <see cref="IImporter"/> makes an asset.</summary>
public sealed class AssetFile
{
    static readonly JsonDocumentOptions lenient = new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };

    readonly AssetEntry entry;
    JsonElement? json;

    internal AssetFile(AssetEntry entry, byte[] bytes)
    {
        this.entry = entry;
        Bytes = bytes;
        Size = bytes.Length;
    }

    public string Path => entry.Path;
    public byte[] Bytes { get; }

    /// <summary>
    /// The name for the asset. It comes from the index of the bundle, or else from the name of the file without extension.
    /// </summary>
    public string Name => entry.Name ?? System.IO.Path.GetFileNameWithoutExtension(Path);

    /// <summary>
    /// Number of bytes that the file takes in memory until its asset is made. An importer that decompresses the file sets this to the new
    /// size.
    /// </summary>
    public int Size { get; set; }

    /// <summary>
    /// The paths of the assets that the file refers to. When the asset is loaded in the background, these are loaded first.
    /// </summary>
    internal List<string> References { get; } = [];

    /// <summary>The other assets from the same file, such as the meshes of a model.</summary>
    internal List<EngineObject> Parts { get; } = [];

    /// <summary>The content of the file as JSON. Comments and trailing commas are allowed.</summary>
    public JsonElement Json
    {
        get
        {
            if (json is { } known) return known;
            var text = Bytes.AsMemory();
            var hasByteOrderMark = text.Span.StartsWith(Encoding.UTF8.Preamble);
            if (hasByteOrderMark) text = text[Encoding.UTF8.Preamble.Length..];
            CheckEncoding(text.Span);
            var root = JsonDocument.Parse(text, lenient).RootElement;
            json = root;
            CollectReferences(root);
            return root;
        }
    }

    /// <summary>Returns the settings for the importer from the index of the bundle, or the default settings if there are none.</summary>
    public T Options<T>() where T : new() => entry.Options is { } options ? Read<T>(options)! : new();

    /// <summary>
    /// Converts a value of the file's JSON to the given type. Colours, vectors, curves, records, lists and references to assets are
    /// supported.
    /// </summary>
    public T? Read<T>(JsonElement value) => (T?)new ValueReader(this, scope: null).Read(value, typeof(T));

    /// <summary>Adds another asset that was made from this file. It can be loaded by its type, or by the path "path#name".</summary>
    public void AddPart(EngineObject part) => Parts.Add(part);

    /// <summary>Returns an exception whose message begins with the line of this JSON value.</summary>
    public Exception Fault(JsonElement value, string text) => new InvalidDataException($"line {LineOf(value)}: {text}");

    /// <summary>
    /// Returns the full path of an asset if the text is a path, else null. Paths begin with "assets/", or with "./" or "../" if they are
    /// relative to the folder of this file.
    /// </summary>
    public string? AssetPath(string text)
    {
        if (text.StartsWith("assets/", StringComparison.OrdinalIgnoreCase)) return text.ToLowerInvariant();
        if (!text.StartsWith("./", StringComparison.Ordinal) && !text.StartsWith("../", StringComparison.Ordinal)) return null;
        // Begin in the folder of this file. Each ".." leads one folder up.
        var folders = Path.Split('/')[..^1];
        var result = new List<string>(folders);
        foreach (var part in text.ToLowerInvariant().Split('/'))
        {
            if (part == ".") continue;
            if (part != "..") result.Add(part);
            else if (result.Count > 0) result.RemoveAt(result.Count - 1);
        }
        return string.Join('/', result);
    }

    /// <summary>
    /// Throws if a line is not valid UTF-8. The JSON reader would notice it as well, but later and without telling the line.
    /// </summary>
    static void CheckEncoding(ReadOnlySpan<byte> text)
    {
        var line = 0;
        foreach (var lineRange in text.Split((byte)'\n'))
        {
            line++;
            if (!Utf8.IsValid(text[lineRange])) throw new InvalidDataException($"line {line}: this is not valid UTF-8 text");
        }
    }

    /// <summary>Finds all paths of assets in a JSON value and adds them to <see cref="References"/>.</summary>
    void CollectReferences(JsonElement value)
    {
        switch (value.ValueKind)
        {
            case JsonValueKind.String:
                // A path such as "assets/tank.glb#Hull" leads to one asset of a file. The reference is to the whole file.
                if (AssetPath(value.GetString()!) is { } path) References.Add(path.Split('#')[0]);
                break;
            case JsonValueKind.Array:
                foreach (var item in value.EnumerateArray()) CollectReferences(item);
                break;
            case JsonValueKind.Object:
                foreach (var member in value.EnumerateObject()) CollectReferences(member.Value);
                break;
        }
    }

    /// <summary>
    /// Returns the line of the file in which a JSON value begins. The value is a part of the file's bytes, so the line breaks before it can
    /// be counted. For values from elsewhere this returns 1.
    /// </summary>
    int LineOf(JsonElement value)
    {
        var valueBytes = JsonMarshal.GetRawUtf8Value(value);
        var isFromFile = Bytes.AsSpan().Overlaps(valueBytes, out var offset);
        return isFromFile ? Bytes.AsSpan(0, offset).Count((byte)'\n') + 1 : 1;
    }
}
