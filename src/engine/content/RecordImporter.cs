namespace Trelm.Engine;

/// <summary>Reads files that contain the fields of any engine object: {"type": "NameOfItsClass", "field": value, ...}.</summary>
sealed class RecordImporter : IImporter
{
    public string Kind => "record";
    public IReadOnlyList<string> Extensions => [".asset"];

    public Func<EngineObject?> Read(AssetFile file)
    {
        var root = file.Json;
        return () => file.Read<EngineObject>(root) ?? throw new InvalidDataException("it contains no object");
    }
}
