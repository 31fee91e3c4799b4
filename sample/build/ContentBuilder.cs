using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Sample.Server;
using Trelm.MapGen;
using Trelm.Sample.Tour;

namespace Trelm.Sample.Build;

/// <summary>
/// Builds all content from the sources of the sample: the files that are installed with the client, and those that the content server
/// offers. Bundles that are up to date are not built again.
/// </summary>
/// <param name="sample">Folder with assets/, scenes/, fonts/, scripts/, tables/, patches/, served/ and configuration.json.</param>
/// <param name="output">Folder for the results, which are written to "app", "app!assets" and "served".</param>
sealed class ContentBuilder(string sample, string output)
{
    /// <summary>Versions of the assemblies that build bundles. After a change of these, all bundles are built again.</summary>
    static readonly string bundleToolVersions = Versions(typeof(ContentBuilder), typeof(Bundle));

    /// <summary>Versions of all assemblies that build or read content. After a change of these, the content is checked again.</summary>
    static readonly string toolVersions = bundleToolVersions
        + Versions(typeof(ServedContent), typeof(VersionConst), typeof(TourStops), typeof(CirclePackingCells));

    readonly string installed = $"{output}/app!assets/{GameConst.OsDir}";
    readonly string builtIn = $"{output}/app/Trelm/Resources";
    readonly string served = $"{output}/served";
    readonly string stateFile = $"{output}/content.json";

    /// <summary>
    /// Version of the new content. It is later than that of all earlier builds, so that the client drops the patches that it has installed
    /// for one of these.
    /// </summary>
    readonly AppVersion version = VersionAt(DateTime.UtcNow);

    /// <summary>The result of the last build, which is kept in a file.</summary>
    sealed class State
    {
        public string Stamp = "";
        public List<string> Bundles = [];
    }

    /// <returns>The faults of the content, or null if everything was up to date.</returns>
    public List<string>? Build()
    {
        var stamp = Stamp();
        var state = File.Exists(stateFile) ? Json.Read<State>(File.ReadAllText(stateFile)) : new State();
        if (state.Stamp == stamp) return null;
        Directory.CreateDirectory(output);
        List<string> sources = [sample, DesignerTables.Convert($"{sample}/tables", $"{output}/tables")];
        var files = SourceTree.Read(sources);
        var package = new Revision(files);
        var bundles = package.Stamps.ToDictionary(bundle => bundle.Key, bundle => $"{bundle.Key}|{bundle.Value}|{bundleToolVersions}");
        var upToDate = bundles
            .Where(bundle => state.Bundles.Contains(bundle.Value) && File.Exists($"{installed}/{bundle.Key}"))
            .ToDictionary();
        // Store the finished bundles with an empty stamp. If this build fails, the next one starts again but does not repeat them.
        SaveState("", upToDate.Values);
        package.WriteBundles(installed, bundles.Keys.Except(upToDate.Keys));
        SaveState("", bundles.Values);
        package.WriteManifest(installed);
        RemoveOthers(bundles.Keys);
        WriteBuiltIn(files, package);
        WriteServed(sources, package);

        List<string> faults = [.. Check(), .. package.SharedByGame()];
        if (faults.Count == 0) SaveState(stamp, bundles.Values);
        return faults;
    }

    void SaveState(string stamp, IEnumerable<string> bundles)
    {
        var text = Json.Write(new State { Stamp = stamp, Bundles = [.. bundles] });
        WholeFile.Replace(stateFile, file => file.Write(Encoding.UTF8.GetBytes(text)));
    }

    /// <summary>Loads all assets from all bundles, as the client would, and returns the warnings and errors.</summary>
    List<string> Check()
    {
        var reports = new List<string>();
        void Note(string text, string trace, LogKind kind)
        {
            if (kind != LogKind.Info) reports.Add(text);
        }

        Log.Entry += Note;
        BuiltIn.Folder = builtIn;
        var files = Directory.EnumerateFiles(installed, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal);
        var bundles = files.Select(Bundle.Open).ToArray();
        foreach (var bundle in bundles) bundle?.LoadAll<EngineObject>();
        foreach (var bundle in bundles) bundle?.Unload();
        Log.Entry -= Note;
        return reports;
    }

    /// <summary>Deletes the bundles of earlier builds that no longer have any sources.</summary>
    void RemoveOthers(IEnumerable<string> bundles)
    {
        var kept = bundles.Append(GameConst.OsDir).Select(name => Path.GetFullPath($"{installed}/{name}")).ToHashSet();
        foreach (var file in Directory.EnumerateFiles(installed, "*", SearchOption.AllDirectories))
            if (!kept.Contains(Path.GetFullPath(file))) File.Delete(file);
    }

    void WriteBuiltIn(List<SourceFile> files, Revision package)
    {
        Recreate(builtIn);
        foreach (var file in files.Where(BundlePlan.IsBuiltIn)) Write($"{builtIn}/{BundlePlan.BuiltInName(file)}", file.Read());
        Write($"{builtIn}/{VersionConst.VersionFileName}", Encoding.UTF8.GetBytes(version.GetVersionStringWithPatch()));
        Write($"{builtIn}/{VersionConst.RawFileRecordName}", Encoding.UTF8.GetBytes(package.Records(buildNumber: 0)));
    }

    /// <summary>
    /// Writes the files of the content server. Each folder in patches/ becomes a patch. Its name is the revision to which the patch leads,
    /// and it holds the sources that change.
    /// </summary>
    void WriteServed(List<string> layers, Revision before)
    {
        Recreate(served);
        foreach (var file in FilesIn($"{sample}/served"))
        {
            var source = SourceFile.From(Path.GetRelativePath($"{sample}/served", file), file);
            foreach (var asset in Handmade.AssetsOf(source)) Write($"{served}/{asset.Path}", asset.Read());
        }

        var configuration = SourceFile.Naming(
            $"{sample}/configuration.json", static file => Json.Read<BackdoorInfo>(File.ReadAllText(file)));
        var content = new ServedContent(served) { Configuration = configuration };
        foreach (var folder in PatchFolders())
        {
            layers.Add(folder);
            var patched = version with { Revision = RevisionOf(folder) };
            var after = new Revision(SourceTree.Read(layers));
            var changes = Directory.CreateTempSubdirectory("trelm-patch-").FullName;
            var changedBundles = after.Stamps.Where(bundle => before.Stamps.GetValueOrDefault(bundle.Key) != bundle.Value);
            after.WriteBundles(changes, changedBundles.Select(bundle => bundle.Key));
            after.WriteManifest(changes);
            Write($"{changes}/{VersionConst.RawFileRecordName}", Encoding.UTF8.GetBytes(after.Records(patched.Revision)));
            content.AddPatch(patched, changes);
            Directory.Delete(changes, recursive: true);
            before = after;
        }
        // The expansion file is empty because desktop clients need none, but the configuration has to name it.
        content.SetExpansionFile([]);
        content.Save();
    }

    IEnumerable<string> PatchFolders() =>
        Directory.Exists($"{sample}/patches") ? Directory.GetDirectories($"{sample}/patches").OrderBy(RevisionOf) : [];

    /// <summary>
    /// Makes a version from a time. It counts the seconds of the day, because a developer may build several times in a minute.
    /// </summary>
    internal static AppVersion VersionAt(DateTime time) =>
        new(1, (time - new DateTime(2026, 1, 1)).Days, (int)time.TimeOfDay.TotalSeconds, 0);

    static int RevisionOf(string folder) => int.Parse(Path.GetFileName(folder), CultureInfo.InvariantCulture);

    /// <summary>Returns a digest that changes with each source file and with the code that builds the content.</summary>
    string Stamp()
    {
        var text = new StringBuilder(toolVersions).Append(SourceFile.StampOf($"{sample}/configuration.json"));
        foreach (var folder in (string[])["assets", "scenes", "fonts", "scripts", "tables", "patches", "served"])
            foreach (var file in FilesIn($"{sample}/{folder}").Order(StringComparer.Ordinal))
                text.Append(Path.GetRelativePath(sample, file)).Append(SourceFile.StampOf(file));
        return Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text.ToString())));
    }

    static string Versions(params IEnumerable<Type> types) => string.Concat(types.Select(type => type.Module.ModuleVersionId));

    static IEnumerable<string> FilesIn(string folder) =>
        Directory.Exists(folder) ? Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories) : [];

    static void Recreate(string folder)
    {
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
        Directory.CreateDirectory(folder);
    }

    static void Write(string file, byte[] content)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllBytes(file, content);
    }
}
