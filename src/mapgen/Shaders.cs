namespace Trelm.MapGen;

/// <summary>Loads the shaders that are embedded in the assembly of the map tools.</summary>
static class Shaders
{
    /// <summary>Compiles an embedded shader. Throws if it has an error.</summary>
    /// <param name="name">File name of the shader.</param>
    public static Shader Load(string name)
    {
        using var stream = typeof(Shaders).Assembly.GetManifestResourceStream(name)!;
        var text = new byte[stream.Length];
        stream.ReadExactly(text);
        return Shader.Load(text, name)
            ?? throw new InvalidDataException($"The embedded shader {name} does not compile. The log contains its errors.");
    }
}
