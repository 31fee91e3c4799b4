namespace Trelm.Engine;

/// <summary>Reads an engine object of any type from its fields: {"type": "NameOfItsClass", ...}.</summary>
sealed class RecordImporter : IImporter
{
    public string Kind => "record";
    public IReadOnlyList<string> Extensions => [".asset"];

    public Func<EngineObject?> Read(AssetFile file)
    {
        var root = file.Json;
        return () => file.Read<EngineObject>(root) ?? throw new InvalidDataException("it is empty");
    }
}
