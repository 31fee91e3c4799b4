namespace Trelm.Engine;

/// <summary>Reads font files.</summary>
sealed class FontImporter : IImporter
{
    public string Kind => "font";
    public IReadOnlyList<string> Extensions => [".ttf", ".otf"];

    public Func<EngineObject> Read(AssetFile file) => () => Font.Read(file.Name, file.Bytes) ?? throw new InvalidDataException("it is damaged or of an unknown kind");
}
