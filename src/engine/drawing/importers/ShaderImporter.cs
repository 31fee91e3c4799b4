namespace Trelm.Engine;

/// <summary>Reads shader files. Each shader can then be found by the name in its head.</summary>
sealed class ShaderImporter : IImporter
{
    public string Kind => "shader";
    public IReadOnlyList<string> Extensions => [".shader"];

    /// <summary>Lists the texts that the shader includes, and returns the function that compiles it on the main thread.</summary>
    public Func<EngineObject?> Read(AssetFile file)
    {
        var head = ShaderHead.Parse(file.Bytes, out _);
        foreach (var name in ShaderHead.Includes(head)) file.References.Add(PathOf(name));
        return () => Shader.Load(file.Bytes, file.Path, name => Bundle.Find<TextAsset>(PathOf(name))?.Text);

        string PathOf(string name) =>
            file.AssetPath(name)
            ?? throw new InvalidDataException($"the included text \"{name}\" has no valid path. Paths start with assets/ or ./");
    }

    public EngineObject? Find(string name) => Shader.Find(name);
}
