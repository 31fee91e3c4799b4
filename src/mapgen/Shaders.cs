namespace Trelm.MapGen;

/// <summary>The shaders that come with the map tools.</summary>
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
