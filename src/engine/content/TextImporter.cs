namespace Trelm.Engine;

/// <summary>Makes a <see cref="TextAsset"/> from a file without interpreting its content.</summary>
sealed class TextImporter : IImporter
{
    public const string KindName = "text";

    public string Kind => KindName;
    public IReadOnlyList<string> Extensions => [".txt", ".bytes", ".json", ".lua", ".csv"];

    public Func<EngineObject?> Read(AssetFile file) => () => new TextAsset(file.Bytes);
}
