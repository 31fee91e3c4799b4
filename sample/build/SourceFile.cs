using System.Text.Json;

namespace Trelm.Sample.Build;

/// <summary>A file of the sample and the asset it becomes.</summary>
/// <param name="Path">The asset's path, in lower case.</param>
/// <param name="File">Where the source lies.</param>
sealed record SourceFile(string Path, string File)
{
    /// <summary>Lies beside a source and holds what its importer is told.</summary>
    public const string OptionsEnding = ".options";

    public string Folder => Path[..Path.LastIndexOf('/')];
    public string Name => System.IO.Path.GetFileNameWithoutExtension(File);

    /// <summary>Changes with the source, without reading it.</summary>
    public string Stamp => $"{Path}|{StampOf(File)}|{StampOf(File + OptionsEnding)}";

    public AssetEntry Entry => new(Path, Importers.KindOf(Path), Options, Name == System.IO.Path.GetFileNameWithoutExtension(Path) ? null : Name);

    JsonElement? Options => System.IO.File.Exists(File + OptionsEnding) ? JsonDocument.Parse(System.IO.File.ReadAllBytes(File + OptionsEnding)).RootElement : null;

    public byte[] Read()
    {
        try { return Handmade.Read(File); }
        catch (Exception exception) when (exception is not IOException) { throw new InvalidDataException($"{File}: {exception.Message}", exception); }
    }

    static string StampOf(string file) => new FileInfo(file) is { Exists: true } info ? $"{info.Length},{info.LastWriteTimeUtc.Ticks}" : "";
}
