using System.Text.Json;

namespace Trelm.Sample.Build;

/// <summary>An asset of the sample with everything that is needed to build it.</summary>
/// <param name="Path">The asset's path, in lower case.</param>
/// <param name="Origin">Path of the source file or folder, for messages to its author.</param>
/// <param name="Stamp">A text that changes with the source. It is made without reading the source.</param>
/// <param name="Make">Reads or builds the asset's data.</param>
/// <param name="StandsAlone">
/// True if the asset refers to no asset in another bundle. Otherwise it has to be built to find the bundles that it needs.
/// </param>
sealed record SourceFile(string Path, string Origin, string Stamp, Func<byte[]> Make, bool StandsAlone = true)
{
    /// <summary>Ending of the file that contains the options for the importer of a source. It lies beside the source.</summary>
    public const string OptionsEnding = ".options";

    /// <summary>
    /// Options for the importer. Only generated assets have them here. Null for an asset whose options are in a file beside its source.
    /// </summary>
    public JsonElement? ImporterOptions { get; init; }

    /// <summary>Work that has to be done on the main thread before the asset is built on any thread.</summary>
    public Action? Prepare { get; init; }

    public string Folder => Path[..Path.LastIndexOf('/')];

    /// <summary>The name of the source file without extension. Unlike <see cref="Path"/>, it keeps its capital letters.</summary>
    public string Name => System.IO.Path.GetFileNameWithoutExtension(Origin);

    /// <summary>The entry of the asset in the index of its bundle.</summary>
    public AssetEntry Entry
    {
        get
        {
            // The path is in lower case, so the entry needs the asset's name if that has capital letters.
            var isNameInPath = Name == System.IO.Path.GetFileNameWithoutExtension(Path);
            return new(Path, Importers.KindOf(Path), ImporterOptions ?? ReadOptions(Origin), isNameInPath ? null : Name);
        }
    }

    /// <summary>Returns the asset for a file that the engine can read as it is.</summary>
    public static SourceFile From(string path, string file) =>
        // The stamp includes the file's path, because files from an archive can all have the same time.
        new(
            path,
            file,
            Stamp: $"{System.IO.Path.GetFullPath(file)}|{StampOf(file)}|{StampOf(file + OptionsEnding)}",
            Make: () => File.ReadAllBytes(file),
            StandsAlone: false);

    /// <summary>
    /// Opens the text of a source as JSON. The entry that describes an asset in its bundle is empty here, because the text itself is not
    /// stored in a bundle.
    /// </summary>
    public static AssetFile OpenJson(byte[] text) => new(new AssetEntry("", ""), text);

    /// <summary>Returns the options for the importer of a source file, or null if there are none.</summary>
    public static JsonElement? ReadOptions(string file)
    {
        var optionsFile = file + OptionsEnding;
        if (!File.Exists(optionsFile)) return null;
        return WithFileInErrors(optionsFile, static path => JsonDocument.Parse(File.ReadAllBytes(path)).RootElement);
    }

    /// <summary>Calls <see cref="Prepare"/> if it is set. If this fails, the exception names the source file.</summary>
    public void RunPreparation()
    {
        try { Prepare?.Invoke(); }
        catch (Exception exception) when (exception is not IOException) { throw ErrorIn(Origin, exception); }
    }

    /// <summary>Builds the data of the asset. If this fails, the exception names the source file.</summary>
    public byte[] Read() => WithFileInErrors(Origin, _ => Make());

    /// <summary>Calls a function that reads a file. If the function throws an exception, a new one names the file.</summary>
    public static T WithFileInErrors<T>(string file, Func<string, T> read)
    {
        try { return read(file); }
        catch (Exception exception) when (exception is not IOException) { throw ErrorIn(file, exception); }
    }

    /// <summary>Returns the exception for a mistake in a source file.</summary>
    public static InvalidDataException ErrorIn(string file, Exception exception) => new($"{file}: {Bundle.Describe(exception)}", exception);

    /// <summary>Returns the size and time of a file as a text, which changes with the file. Empty for a missing file.</summary>
    public static string StampOf(string file)
    {
        var info = new FileInfo(file);
        return info.Exists ? $"{info.Length},{info.LastWriteTimeUtc.Ticks}" : "";
    }
}
