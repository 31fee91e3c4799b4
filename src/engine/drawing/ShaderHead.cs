using System.Text.Json;

namespace Trelm.Engine;

/// <summary>The content of the JSON head of a shader file.</summary>
sealed class ShaderHead
{
    /// <summary>
    /// The largest number of keywords that a shader can have. Each needs a bit in a mask of 64 bits, of which the engine uses two for
    /// itself.
    /// </summary>
    const int MostKeywords = 62;

    public required string Name { get; init; }
    public required int Queue { get; init; }
    public required string[] Keywords { get; init; }
    public required PropertyTable Defaults { get; init; }
    public required ShaderPass[] Passes { get; init; }

    /// <summary>
    /// Reads the JSON at the start of a shader file. <paramref name="end"/> receives the number of bytes before the GLSL code.
    /// </summary>
    public static JsonElement Parse(ReadOnlySpan<byte> file, out int end)
    {
        var options = new JsonReaderOptions
        {
            CommentHandling = JsonCommentHandling.Skip,
            AllowTrailingCommas = true,
            // The GLSL code follows after the JSON, so allow further content.
            AllowMultipleValues = true,
        };
        var reader = new Utf8JsonReader(file, options);
        var head = JsonElement.ParseValue(ref reader);
        end = (int)reader.BytesConsumed;
        return head;
    }

    /// <summary>Returns the names of the text files that the shader includes.</summary>
    public static string[] Includes(JsonElement head) => head.TryGetProperty("include", out var names) ? ReadTexts(names) : [];

    /// <summary>Reads all settings of a shader. Throws an exception with an explanation when one of them is wrong.</summary>
    public static ShaderHead Read(JsonElement head) => new()
    {
        Name = head.TryGetProperty("name", out var name) ? name.GetString()! : throw new InvalidDataException("it has no \"name\"."),
        Queue = head.TryGetProperty("queue", out var queue) ? queue.GetInt32() : RenderQueue.Opaque,
        Keywords = head.TryGetProperty("keywords", out var keywords) ? ReadKeywords(keywords) : [],
        Defaults = ReadDefaults(head),
        Passes = head.TryGetProperty("passes", out var passes)
            ? [.. passes.EnumerateArray().Select(pass => ReadPass(pass, head))]
            : [ReadPass(head, head)],
    };

    static string[] ReadKeywords(JsonElement list)
    {
        var keywords = ReadTexts(list);
        return keywords.Length <= MostKeywords ? keywords : throw new InvalidDataException($"it has more than {MostKeywords} keywords.");
    }

    static string[] ReadTexts(JsonElement list) => [.. list.EnumerateArray().Select(text => text.GetString()!)];

    /// <summary>Reads the default values of the shader's properties.</summary>
    static PropertyTable ReadDefaults(JsonElement head)
    {
        var table = new PropertyTable();
        if (!head.TryGetProperty("properties", out var properties)) return table;
        foreach (var property in properties.EnumerateObject())
        {
            var id = ShaderProperty.Id(property.Name);
            switch (property.Value.ValueKind)
            {
                case JsonValueKind.Number: table.Set(id, new Vector4(property.Value.GetSingle(), 0f, 0f, 0f)); break;
                case JsonValueKind.Array: table.Set(id, ReadVector(property.Value)); break;
                case JsonValueKind.String: table.Set(id, ReadTexture(property.Name, property.Value.GetString()!)); break;
                default: throw new InvalidDataException($"the property \"{property.Name}\" has to be a number, a list or a texture name.");
            }
        }
        return table;
    }

    /// <summary>Reads the first four numbers of a list. Missing numbers are 0.</summary>
    static Vector4 ReadVector(JsonElement list)
    {
        var vector = Vector4.Zero;
        var i = 0;
        foreach (var component in list.EnumerateArray().Take(4)) vector[i++] = component.GetSingle();
        return vector;
    }

    static Texture2D ReadTexture(string property, string name) =>
        Texture2D.Named(name)
        ?? throw new InvalidDataException($"the default texture of \"{property}\" has to be white, black, grey or flat, not \"{name}\".");

    /// <summary>
    /// Reads a pass. Blending, depth test, depth writing and culling are taken from the head of the file when the pass does not set them.
    /// </summary>
    static ShaderPass ReadPass(JsonElement pass, JsonElement head)
    {
        var (source, target, sourceAlpha, targetAlpha) = ReadBlend(Text("blend") ?? "none");
        // Instead of a depth test, the file can name a shader property, such as "_ZTest". Each material then chooses its own test.
        var depthTest = Text("depthTest") ?? nameof(DepthTest.LessEqual);
        var isDepthTestProperty = depthTest.StartsWith('_');
        // Without a list of passes, the head itself is the only pass, and "name" is that of the shader.
        var hasOwnName = pass.TryGetProperty("name", out var name) && !pass.Equals(head);
        return new()
        {
            Name = hasOwnName ? name.GetString()! : "",
            Lod = pass.TryGetProperty("lod", out var lod) ? lod.GetInt32() : 0,
            DepthTestId = isDepthTestProperty ? ShaderProperty.Id(depthTest) : ShaderPass.NoProperty,
            State = new()
            {
                Source = source,
                Target = target,
                SourceAlpha = sourceAlpha,
                TargetAlpha = targetAlpha,
                DepthTest = isDepthTestProperty ? DepthTest.LessEqual : Parse<DepthTest>("depthTest", depthTest),
                // Depths are written unless the file says false.
                DepthWrite = !bool.TryParse(Text("depthWrite"), out var write) || write,
                Cull = Text("cull") is { } cull ? Parse<CullMode>("cull", cull) : CullMode.Back,
                DepthOffset = pass.TryGetProperty("depthOffset", out var offset) ? offset.GetSingle() : 0f,
            },
        };

        // Returns a setting of the pass, or that of the head of the file, or null.
        string? Text(string key)
        {
            var isSet = pass.TryGetProperty(key, out var value) || head.TryGetProperty(key, out value);
            return isSet ? value.ToString() : null;
        }
    }

    /// <summary>Reads a blend mode, which is either one of the common names or the two factors for source and target.</summary>
    static (BlendFactor Source, BlendFactor Target, BlendFactor SourceAlpha, BlendFactor TargetAlpha) ReadBlend(string blend)
    {
        const BlendFactor zero = BlendFactor.Zero, one = BlendFactor.One;
        switch (blend)
        {
            case "none": return (one, zero, one, zero);
            // The factors for alpha differ from those for colour, so that a render texture gets a correct alpha channel when objects with
            // this mode are drawn into it.
            case "alpha": return (BlendFactor.SourceAlpha, BlendFactor.OneMinusSourceAlpha, one, BlendFactor.OneMinusSourceAlpha);
            case "premultiplied": return (one, BlendFactor.OneMinusSourceAlpha, one, BlendFactor.OneMinusSourceAlpha);
            // With the next two modes, the target keeps its alpha.
            case "add": return (BlendFactor.SourceAlpha, one, zero, one);
            case "multiply": return (BlendFactor.TargetColor, zero, zero, one);
        }
        if (blend.Split(' ') is not [var sourceName, var targetName])
            throw new InvalidDataException($"\"blend\" has to be none, alpha, premultiplied, add, multiply or two factors, not '{blend}'.");
        var source = Parse<BlendFactor>("blend", sourceName);
        var target = Parse<BlendFactor>("blend", targetName);
        return (source, target, source, target);
    }

    /// <summary>Converts a setting to an enum value. Upper and lower case are equal.</summary>
    static T Parse<T>(string key, string value) where T : struct, Enum =>
        Enum.TryParse<T>(value, ignoreCase: true, out var found)
            ? found
            : throw new InvalidDataException($"\"{key}\" has to be one of {string.Join(", ", Enum.GetNames<T>())}, not \"{value}\".");
}
