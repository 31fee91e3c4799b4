namespace Trelm.MapGen;

/// <summary>Loads the shaders that are embedded in the assembly of the map tools.</summary>
static class Shaders
{
    public static Shader Load(string name)
    {
        using var stream = typeof(Shaders).Assembly.GetManifestResourceStream(name)!;
        var text = new byte[stream.Length];
        stream.ReadExactly(text);
        return Shader.Load(text, name) ?? throw new InvalidDataException($"{name} does not compile.");
    }
}
