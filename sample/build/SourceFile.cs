using System.Text.Json;

namespace Trelm.Sample.Build;

/// <summary>An asset of the sample before it is built.</summary>
/// <param name="Path">The asset's path, in lower case.</param>
/// <param name="Origin">The source as its author knows it.</param>
/// <param name="Stamp">Changes with the source; made without reading it.</param>
/// <param name="StandsAlone">Names no asset of another bundle, which is known without making it.</param>
sealed record SourceFile(string Path, string Origin, string Stamp, Func<byte[]> Make, bool StandsAlone = true)
{
    /// <summary>Lies beside a source and holds what its importer is told.</summary>
    public const string OptionsEnding = ".options";

    /// <summary>What the importer of a made file is told, which has no options beside it.</summary>
    public JsonElement? Told { get; init; }

    /// <summary>What must be done on the main thread before the file is read on any.</summary>
    public Action? Prepare { get; init; }

    public string Folder => Path[..Path.LastIndexOf('/')];
    public string Name => System.IO.Path.GetFileNameWithoutExtension(Origin);
    public AssetEntry Entry => new(Path, Importers.KindOf(Path), Told ?? Options(Origin), Name == System.IO.Path.GetFileNameWithoutExtension(Path) ? null : Name);

    public static SourceFile From(string path, string file) =>
        // by its place too: the files of an archive all have one time
        new(path, file, $"{System.IO.Path.GetFullPath(file)}|{StampOf(file)}|{StampOf(file + OptionsEnding)}", () => File.ReadAllBytes(file), StandsAlone: false);

    public static JsonElement? Options(string file) =>
        File.Exists(file + OptionsEnding) ? Naming(file + OptionsEnding, static options => JsonDocument.Parse(File.ReadAllBytes(options)).RootElement) : null;

    public void GetReady()
    {
        try { Prepare?.Invoke(); }
        catch (Exception exception) when (exception is not IOException) { throw Mistake(Origin, exception); }
    }

    public byte[] Read() => Naming(Origin, _ => Make());

    /// <summary>Tells a mistake in a file with its name.</summary>
    public static T Naming<T>(string file, Func<string, T> read)
    {
        try { return read(file); }
        catch (Exception exception) when (exception is not IOException) { throw Mistake(file, exception); }
    }

    public static InvalidDataException Mistake(string file, Exception exception) => new($"{file}: {Bundle.Describe(exception)}", exception);

    public static string StampOf(string file) => new FileInfo(file) is { Exists: true } info ? $"{info.Length},{info.LastWriteTimeUtc.Ticks}" : "";
}
