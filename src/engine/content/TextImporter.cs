namespace Trelm.Engine;

/// <summary>Hands files on as they are.</summary>
sealed class TextImporter : IImporter
{
    public const string KindName = "text";

    public string Kind => KindName;
    public IReadOnlyList<string> Extensions => [".txt", ".bytes", ".json", ".lua", ".csv"];

    public Func<EngineObject?> Read(AssetFile file) => () => new TextAsset(file.Bytes);
}
