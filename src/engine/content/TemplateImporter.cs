namespace Trelm.Engine;

/// <summary>Reads template files. Each contains an object with its components and children, of which the game makes copies.</summary>
sealed class TemplateImporter : IImporter
{
    public string Kind => "template";
    public IReadOnlyList<string> Extensions => [".prefab"];

    public Func<EngineObject?> Read(AssetFile file)
    {
        var root = file.Json;
        return () => new TemplateReader(file).ReadTemplate(root);
    }
}
