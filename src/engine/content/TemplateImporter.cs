namespace Trelm.Engine;

/// <summary>Reads a template: an object with its components and children, to be copied into scenes.</summary>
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
