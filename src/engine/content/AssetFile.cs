using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;
using System.Text.Unicode;

namespace Trelm.Engine;

/// <summary>A file while an importer makes an asset from it.</summary>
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

    /// <summary>The name for the asset: that in the bundle's index, or else that of the file without folder and extension.</summary>
    public string Name => entry.Name ?? System.IO.Path.GetFileNameWithoutExtension(Path);

    /// <summary>
    /// The number of bytes that the file takes in memory until its asset is made. Importers that unpack the file set the new size.
    /// </summary>
    public int Size { get; set; }

    /// <summary>
    /// The paths of the assets that the file mentions. They are loaded before this one, if the game does not need it at once.
    /// </summary>
    internal List<string> References { get; } = [];

    /// <summary>Further assets that were made from the same file.</summary>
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

    /// <summary>The settings for the importer from the bundle's index, or default settings if there are none.</summary>
    public T Options<T>() where T : new() => entry.Options is { } options ? Read<T>(options)! : new();

    /// <summary>
    /// Converts a value of the file's JSON to the given type. Colours, vectors, curves, records, lists and references to assets are
    /// supported.
    /// </summary>
    public T? Read<T>(JsonElement value) => (T?)new ValueReader(this, scope: null).Read(value, typeof(T));

    /// <summary>Adds another asset that was made from this file. Others find it by its type, or by its path "path#name".</summary>
    public void AddPart(EngineObject part) => Parts.Add(part);

    /// <summary>Returns an exception whose message begins with the line of this JSON value.</summary>
    public Exception Fault(JsonElement at, string text) => new InvalidDataException($"line {LineOf(at)}: {text}");

    /// <summary>
    /// Returns the full path of an asset if the text is a path, else null. Paths begin with "assets/", or with "./" or "../" if they are
    /// relative to the folder of this file.
    /// </summary>
    public string? AssetPath(string text)
    {
        if (text.StartsWith("assets/", StringComparison.OrdinalIgnoreCase)) return text.ToLowerInvariant();
        if (!text.StartsWith("./", StringComparison.Ordinal) && !text.StartsWith("../", StringComparison.Ordinal)) return null;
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
    /// Throws for the first line that is not valid UTF-8. The JSON reader would find it only later, and not tell the line.
    /// </summary>
    static void CheckEncoding(ReadOnlySpan<byte> text)
    {
        var line = 0;
        foreach (var lineRange in text.Split((byte)'\n'))
        {
            line++;
            if (!Utf8.IsValid(text[lineRange])) throw new InvalidDataException($"line {line}: this is no UTF-8 text");
        }
    }

    /// <summary>Adds the paths of all assets that a JSON value mentions to the references of this file.</summary>
    void CollectReferences(JsonElement value)
    {
        switch (value.ValueKind)
        {
            case JsonValueKind.String:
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

    // The JSON value is a part of the bytes of this file, so its position in them tells the line.
    int LineOf(JsonElement value)
    {
        var valueBytes = JsonMarshal.GetRawUtf8Value(value);
        var isFromFile = Bytes.AsSpan().Overlaps(valueBytes, out var offset);
        return isFromFile ? Bytes.AsSpan(0, offset).Count((byte)'\n') + 1 : 1;
    }
}
