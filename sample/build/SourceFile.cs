using System.Text.Json;

namespace Trelm.Sample.Build;

/// <summary>An asset of the sample that has not been built yet.</summary>
/// <param name="Path">The asset's path, in lower case.</param>
/// <param name="Origin">Path of the source file or folder, for messages to its author.</param>
/// <param name="Stamp">A text that changes with the source. It is made without reading the source.</param>
/// <param name="Make">Reads or builds the asset's data.</param>
/// <param name="StandsAlone">True if the asset is known to use no other asset, so that it needn't be built to find out.</param>
sealed record SourceFile(string Path, string Origin, string Stamp, Func<byte[]> Make, bool StandsAlone = true)
{
    /// <summary>Ending of the file beside a source that holds the options for its importer.</summary>
    public const string OptionsEnding = ".options";

    /// <summary>Options for the importer of a generated asset, which has no file with options.</summary>
    public JsonElement? Told { get; init; }

    /// <summary>Work that must be done on the main thread before any thread reads the file.</summary>
    public Action? Prepare { get; init; }

    public string Folder => Path[..Path.LastIndexOf('/')];
    public string Name => System.IO.Path.GetFileNameWithoutExtension(Origin);

    public AssetEntry Entry
    {
        get
        {
            // The path is in lower case, so the entry needs the asset's name if that has capital letters.
            var isNameInPath = Name == System.IO.Path.GetFileNameWithoutExtension(Path);
            return new(Path, Importers.KindOf(Path), Told ?? Options(Origin), isNameInPath ? null : Name);
        }
    }

    public static SourceFile From(string path, string file) =>
        // The stamp includes the file's path, because all files that come out of an archive can have the same time.
        new(
            path,
            file,
            Stamp: $"{System.IO.Path.GetFullPath(file)}|{StampOf(file)}|{StampOf(file + OptionsEnding)}",
            Make: () => File.ReadAllBytes(file),
            StandsAlone: false);

    public static JsonElement? Options(string file)
    {
        var options = file + OptionsEnding;
        return File.Exists(options) ? Naming(options, static path => JsonDocument.Parse(File.ReadAllBytes(path)).RootElement) : null;
    }

    public void GetReady()
    {
        try { Prepare?.Invoke(); }
        catch (Exception exception) when (exception is not IOException) { throw Mistake(Origin, exception); }
    }

    public byte[] Read() => Naming(Origin, _ => Make());

    /// <summary>Reads a file. If it has a mistake, the exception names the file.</summary>
    public static T Naming<T>(string file, Func<string, T> read)
    {
        try { return read(file); }
        catch (Exception exception) when (exception is not IOException) { throw Mistake(file, exception); }
    }

    public static InvalidDataException Mistake(string file, Exception exception) => new($"{file}: {Bundle.Describe(exception)}", exception);

    public static string StampOf(string file)
    {
        var info = new FileInfo(file);
        return info.Exists ? $"{info.Length},{info.LastWriteTimeUtc.Ticks}" : "";
    }
}
