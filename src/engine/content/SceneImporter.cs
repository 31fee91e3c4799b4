namespace Trelm.Engine;

/// <summary>Reads scene files: {"objects": ...}. The objects are written like the children of a template.</summary>
sealed class SceneImporter : IImporter
{
    public const string KindName = "scene";

    public string Kind => KindName;
    public IReadOnlyList<string> Extensions => [".zorab"];

    public Func<EngineObject?> Read(AssetFile file)
    {
        var root = file.Json;
        return () => new SceneAsset { Roots = new TemplateReader(file).ReadScene(root) };
    }
}
