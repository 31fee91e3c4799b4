using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;
using System.Text.Unicode;

namespace Trelm.Engine;

/// <summary>One file while it becomes an asset.</summary>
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

    /// <summary>The file's name without folder and extension, as its author wrote it.</summary>
    public string Name => entry.Name ?? System.IO.Path.GetFileNameWithoutExtension(Path);

    /// <summary>The memory that the file takes until its asset is made; importers that unpack it say how much that is then.</summary>
    public int Size { get; set; }

    /// <summary>The assets that the file's text names: they are loaded before it where there is time.</summary>
    internal List<string> References { get; } = [];

    internal List<EngineObject> Parts { get; } = [];

    /// <summary>The file as JSON with comments and trailing commas.</summary>
    public JsonElement Json
    {
        get
        {
            if (json is not { } root)
            {
                var text = Bytes.AsMemory();
                if (text.Span.StartsWith(Encoding.UTF8.Preamble)) text = text[3..];
                CheckLetters(text.Span);
                json = root = JsonDocument.Parse(text, lenient).RootElement;
                NoteReferences(root);
            }
            return root;
        }
    }

    /// <summary>What stands beside the file for its importer; the type's defaults where nothing does.</summary>
    public T Options<T>() where T : new() => entry.Options is { } options ? Read<T>(options)! : new();

    /// <summary>A value of the file's JSON as the type asks for it: colours, vectors, curves, records by field, lists, and assets by path.</summary>
    public T? Read<T>(JsonElement value) => (T?)new ValueReader(this, scope: null).Read(value, typeof(T));

    /// <summary>Gives a further asset beside the main one; it is found by its type, or as "path#name".</summary>
    public void AddPart(EngineObject part) => Parts.Add(part);

    /// <summary>The exception for a mistake at a place of the JSON.</summary>
    public Exception Fault(JsonElement at, string text) => new InvalidDataException($"line {LineOf(at)}: {text}");

    /// <summary>Asset paths begin with "assets/", or with "./" or "../" from the file's own folder. Null for any other text.</summary>
    public string? AssetPath(string text)
    {
        if (text.StartsWith("assets/", StringComparison.OrdinalIgnoreCase)) return text.ToLowerInvariant();
        if (!text.StartsWith("./", StringComparison.Ordinal) && !text.StartsWith("../", StringComparison.Ordinal)) return null;
        var parts = new List<string>(Path.Split('/')[..^1]);
        foreach (var part in text.ToLowerInvariant().Split('/'))
        {
            if (part == ".") continue;
            if (part != "..") parts.Add(part);
            else if (parts.Count > 0) parts.RemoveAt(parts.Count - 1);
        }
        return string.Join('/', parts);
    }

    /// <summary>The reader of JSON finds broken letters only later, and without their place.</summary>
    static void CheckLetters(ReadOnlySpan<byte> text)
    {
        var line = 0;
        foreach (var part in text.Split((byte)'\n'))
        {
            line++;
            if (!Utf8.IsValid(text[part])) throw new InvalidDataException($"line {line}: this is no UTF-8 text");
        }
    }

    void NoteReferences(JsonElement value)
    {
        switch (value.ValueKind)
        {
            case JsonValueKind.String:
                if (AssetPath(value.GetString()!) is { } path) References.Add(path.Split('#')[0]);
                break;
            case JsonValueKind.Array:
                foreach (var item in value.EnumerateArray()) NoteReferences(item);
                break;
            case JsonValueKind.Object:
                foreach (var member in value.EnumerateObject()) NoteReferences(member.Value);
                break;
        }
    }

    // the element is a slice of our own bytes, which tells its place
    int LineOf(JsonElement value)
    {
        var slice = JsonMarshal.GetRawUtf8Value(value);
        return Bytes.AsSpan().Overlaps(slice, out var offset) ? Bytes.AsSpan(0, offset).Count((byte)'\n') + 1 : 1;
    }
}
