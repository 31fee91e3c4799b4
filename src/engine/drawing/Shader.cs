using System.Text;
using System.Text.Json;

namespace Trelm.Engine;

/// <summary>
/// Defines how materials are drawn. A shader file starts with a JSON head (name, queue, keywords, properties, and passes with their blend,
/// depth and cull settings), which is followed by the GLSL code.
/// </summary>
public sealed class Shader : EngineObject
{
    /// <summary>Keyword bit of the variant that reads the position of each instance from vertex attributes.</summary>
    internal const ulong Instanced = 1ul << 63;

    /// <summary>Keyword bit of the variant that deforms the mesh with bones.</summary>
    internal const ulong Skinned = 1ul << 62;

    /// <summary>The shaders that were loaded from content. A later one replaces an earlier one with the same name.</summary>
    static readonly Dictionary<string, Shader> byName = [];

    // When the game starts again in the same process, all levels of detail are drawn again.
    static Shader() => App.RunEnded += static () => MaximumLod = int.MaxValue;

    /// <summary>Creates a shader from the two parts of its file: the settings in the head, and the code.</summary>
    internal Shader(ShaderHead head, ShaderSource source, string fileName)
    {
        Name = head.Name;
        FileName = fileName;
        RenderQueue = head.Queue;
        Keywords = head.Keywords;
        Passes = head.Passes;
        Defaults = head.Defaults;
        Source = source;
    }

    /// <summary>Highest level of detail that is drawn. Passes with a higher one are skipped.</summary>
    public static int MaximumLod { get; set; } = int.MaxValue;

    public string FileName { get; }
    public int RenderQueue { get; }

    /// <summary>Returns the index of the pass with this name, for drawing a single pass, or -1 when there is none.</summary>
    public int FindPass(string name) => Array.FindIndex(Passes, pass => pass.Name == name);

    /// <summary>The keywords that the file declares. The index of a keyword is also its bit in keyword masks.</summary>
    internal string[] Keywords { get; }
    internal ShaderPass[] Passes { get; }

    /// <summary>The values of properties that are not set on the material.</summary>
    internal PropertyTable Defaults { get; }
    internal ShaderSource Source { get; }

    /// <summary>
    /// Finds a shader by name, first among those loaded from content and then among the built-in ones. Returns null when there is none.
    /// </summary>
    public static Shader? Find(string name)
    {
        if (byName.TryGetValue(name, out var shader) && shader != null) return shader;
        return BuiltInShaders.Find(name);
    }

    /// <summary>
    /// Reads a shader file, compiles it, and registers the shader under its name. When the file has a mistake, logs it and returns null.
    /// </summary>
    /// <param name="findText">Returns the text to include for a name in the file's "include" list, or null when it does not exist.</param>
    public static Shader? Load(ReadOnlySpan<byte> file, string fileName, Func<string, string?>? findText = null)
    {
        var shader = Read(file, fileName, findText);
        if (shader is null) return null;
        // Compile now: a shader that does not compile has to return null here, instead of failing when it is first drawn.
        if (GlDevice.Current is { } device)
        {
            var compiles = shader.Passes.All(pass => shader.Program(device, pass, mask: 0) is not null);
            if (!compiles) return null;
        }
        byName[shader.Name] = shader;
        return shader;
    }

    /// <summary>Reads a shader file without compiling it. When the file has a mistake, logs it and returns null.</summary>
    internal static Shader? Read(ReadOnlySpan<byte> file, string fileName, Func<string, string?>? findText = null)
    {
        try
        {
            var head = ShaderHead.Parse(file, out var end);
            var source = new ShaderSource();
            foreach (var name in ShaderHead.Includes(head))
            {
                var text = findText?.Invoke(name) ?? throw new InvalidDataException($"the included text \"{name}\" does not exist.");
                source.Add(name, text);
            }
            var headLineCount = file[..end].Count((byte)'\n');
            source.Add(fileName, Encoding.UTF8.GetString(file[end..]), headLineCount);
            return new(ShaderHead.Read(head), source, fileName);
        }
        catch (Exception exception)
            when (exception is JsonException or InvalidDataException or InvalidOperationException or FormatException)
        {
            Log.Error($"The shader file '{fileName}' cannot be read: {exception.Message}");
            return null;
        }
    }

    /// <summary>Returns the bit mask for a set of keywords. Keywords that this shader does not declare are ignored.</summary>
    internal ulong MaskOf(IReadOnlySet<string> keywords)
    {
        var mask = 0ul;
        for (var i = 0; i < Keywords.Length; i++)
            if (keywords.Contains(Keywords[i])) mask |= 1ul << i;
        return mask;
    }

    /// <summary>Returns the variant of a pass for a keyword mask, or null when it does not compile. The first call compiles it.</summary>
    internal GlProgram? Program(GlDevice device, ShaderPass pass, ulong mask)
    {
        if (pass.Programs.TryGetValue(mask, out var known)) return known;
        var program = Compile(device, pass, mask);
        pass.Programs[mask] = program;
        return program;
    }

    /// <summary>Compiles the variant of a pass in which all keywords of the mask are defined.</summary>
    GlProgram? Compile(GlDevice device, ShaderPass pass, ulong mask)
    {
        List<string> defines = [.. Keywords.Where((_, i) => (mask & 1ul << i) != 0)];
        if ((mask & Instanced) != 0) defines.Add("INSTANCED");
        if ((mask & Skinned) != 0) defines.Add("SKINNED");
        var vertex = Source.Compose("vertex", pass.Name, defines);
        var fragment = Source.Compose("fragment", pass.Name, defines);
        return GlProgram.Compile(device, this, vertex, fragment);
    }

    protected override void OnRelease()
    {
        // Another shader may have been loaded under the same name since.
        var isRegistered = byName.TryGetValue(Name, out var known) && ReferenceEquals(known, this);
        if (isRegistered) byName.Remove(Name);
        foreach (var pass in Passes) pass.Programs.Clear();
    }
}
