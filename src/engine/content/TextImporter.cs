namespace Trelm.Engine;

/// <summary>Reads text and other files without changing them.</summary>
sealed class TextImporter : IImporter
{
    public const string KindName = "text";

    public string Kind => KindName;
    public IReadOnlyList<string> Extensions => [".txt", ".bytes", ".json", ".lua", ".csv"];

    public Func<EngineObject?> Read(AssetFile file) => () => new TextAsset(file.Bytes);
}
