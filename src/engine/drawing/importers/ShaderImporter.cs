namespace Trelm.Engine;

/// <summary>Reads shaders; they are known by the name in their head from then on.</summary>
sealed class ShaderImporter : IImporter
{
    public string Kind => "shader";
    public IReadOnlyList<string> Extensions => [".shader"];

    public Func<EngineObject?> Read(AssetFile file) => () => Shader.Load(file.Bytes, file.Path);

    public EngineObject? Find(string name) => Shader.Find(name);
}
