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
/// offers. Bundles whose sources have not changed are not built again.
/// </summary>
/// <param name="sample">Folder with assets/, scenes/, fonts/, scripts/, tables/, patches/, served/ and configuration.json.</param>
/// <param name="output">Folder for the results, which are written to "app", "app!assets" and "served".</param>
sealed class ContentBuilder(string sample, string output)
{
    /// <summary>Versions of the assemblies that build bundles. If these change, all bundles are built again.</summary>
    static readonly string bundleToolVersions = Versions(typeof(ContentBuilder), typeof(Bundle));

    /// <summary>Versions of all assemblies that build or read content. If these change, the content is checked again.</summary>
    static readonly string toolVersions = bundleToolVersions
        + Versions(typeof(ServedContent), typeof(VersionConst), typeof(TourStops), typeof(CirclePackingCells));

    /// <summary>Folder of the bundles that are installed with the client.</summary>
    readonly string installed = $"{output}/app!assets/{GameConst.OsDir}";

    /// <summary>Folder of the single files that are installed with the client.</summary>
    readonly string builtIn = $"{output}/app/Trelm/Resources";

    /// <summary>Folder of the files that the content server offers.</summary>
    readonly string served = $"{output}/served";

    readonly string stateFile = $"{output}/content.json";

    /// <summary>
    /// Version of the new content. It is later than that of all earlier builds, so the client drops the patches that it has installed for
    /// an earlier build.
    /// </summary>
    readonly AppVersion version = VersionAt(DateTime.UtcNow);

    /// <summary>Builds everything that is not up to date.</summary>
    /// <returns>The faults of the content, or null if everything was up to date.</returns>
    public List<string>? Build()
    {
        var stamp = MakeStamp();
        var state = File.Exists(stateFile) ? Json.Read<State>(File.ReadAllText(stateFile)) : new State();
        if (state.Stamp == stamp) return null;
        Directory.CreateDirectory(output);
        List<string> sources = [sample, DesignerTables.Convert($"{sample}/tables", $"{output}/tables")];
        var files = SourceTree.Read(sources);
        var content = new Revision(files);
        // Each bundle has a key that changes when its sources or the tools change. A bundle whose key is already in the state of the last
        // build is up to date.
        var bundleKeys = content.Stamps.ToDictionary(
            bundle => bundle.Key, bundle => $"{bundle.Key}|{bundle.Value}|{bundleToolVersions}");
        var upToDate = bundleKeys
            .Where(bundle => state.Bundles.Contains(bundle.Value) && File.Exists($"{installed}/{bundle.Key}"))
            .ToDictionary();
        // Store the finished bundles with an empty stamp. If this build fails, the next one starts again but does not repeat them.
        SaveState(stamp: "", upToDate.Values);
        content.WriteBundles(installed, bundleKeys.Keys.Except(upToDate.Keys));
        SaveState(stamp: "", bundleKeys.Values);
        content.WriteManifest(installed);
        DeleteObsoleteBundles(bundleKeys.Keys);
        WriteBuiltIn(files, content);
        WriteServed(sources, content);

        List<string> faults = [.. FindLoadingFaults(), .. content.FindFaultsOfGameScene()];
        if (faults.Count == 0) SaveState(stamp, bundleKeys.Values);
        return faults;
    }

    /// <summary>Stores what has been built so far, in the fields of a <see cref="State"/>.</summary>
    void SaveState(string stamp, IEnumerable<string> bundleKeys)
    {
        var text = Json.Write(new State { Stamp = stamp, Bundles = [.. bundleKeys] });
        AtomicFile.Replace(stateFile, file => file.Write(Encoding.UTF8.GetBytes(text)));
    }

    /// <summary>Loads all assets of all bundles, as the client would, and returns the warnings and errors in the log.</summary>
    List<string> FindLoadingFaults()
    {
        var reports = new List<string>();
        void Note(string text, string trace, LogKind kind)
        {
            if (kind != LogKind.Info) reports.Add(text);
        }

        Log.Entry += Note;
        // The client can use the files without a bundle before it opens any bundle, so set their folder first.
        BuiltIn.Folder = builtIn;
        var files = Directory.EnumerateFiles(installed, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal);
        var bundles = files.Select(Bundle.Open).ToArray();
        foreach (var bundle in bundles) bundle?.LoadAll<EngineObject>();
        foreach (var bundle in bundles) bundle?.Unload();
        Log.Entry -= Note;
        return reports;
    }

    /// <summary>Deletes bundles of earlier builds whose sources no longer exist.</summary>
    /// <param name="bundles">The names of all bundles that still exist.</param>
    void DeleteObsoleteBundles(IEnumerable<string> bundles)
    {
        // The manifest is a bundle, too. It has the name of the operating system.
        var kept = bundles.Append(GameConst.OsDir).Select(name => Path.GetFullPath($"{installed}/{name}")).ToHashSet();
        foreach (var file in Directory.EnumerateFiles(installed, "*", SearchOption.AllDirectories))
            if (!kept.Contains(Path.GetFullPath(file))) File.Delete(file);
    }

    /// <summary>Writes the single files that the client reads before it opens any bundle.</summary>
    void WriteBuiltIn(List<SourceFile> files, Revision content)
    {
        Recreate(builtIn);
        foreach (var file in files.Where(BundlePlan.IsBuiltIn)) Write($"{builtIn}/{BundlePlan.BuiltInName(file)}", file.Read());
        Write($"{builtIn}/{VersionConst.VersionFileName}", Encoding.UTF8.GetBytes(version.GetVersionStringWithPatch()));
        Write($"{builtIn}/{VersionConst.RawFileRecordName}", Encoding.UTF8.GetBytes(content.ListAssets(revision: 0)));
    }

    /// <summary>
    /// Writes the files of the content server. Each folder in patches/ becomes a patch. The name of the folder is the revision to which the
    /// patch leads, and the folder contains the sources that change.
    /// </summary>
    /// <param name="sourceFolders">The source folders of the installed content. The folder of each patch is added to them.</param>
    /// <param name="before">The installed content.</param>
    void WriteServed(List<string> sourceFolders, Revision before)
    {
        Recreate(served);
        // Copy the files in served/, such as the pictures that the client downloads one by one.
        foreach (var file in FilesIn($"{sample}/served"))
        {
            var source = SourceFile.From(Path.GetRelativePath($"{sample}/served", file), file);
            foreach (var asset in SourceFormats.Convert(source)) Write($"{served}/{asset.Path}", asset.Read());
        }

        // The client downloads this configuration first. It contains the addresses of the server and of the patches.
        var configuration = SourceFile.WithFileInErrors(
            $"{sample}/configuration.json", static file => Json.Read<BackdoorInfo>(File.ReadAllText(file)));
        var content = new ServedContent(served) { Configuration = configuration };
        foreach (var folder in PatchFolders())
        {
            sourceFolders.Add(folder);
            var patchedVersion = version with { Revision = RevisionOf(folder) };
            var after = new Revision(SourceTree.Read(sourceFolders));
            // A patch contains each bundle that differs from the revision before it, the new manifest, and the list from which the client
            // learns which bundle contains each asset.
            var changes = Directory.CreateTempSubdirectory("trelm-patch-").FullName;
            var changedBundles = after.Stamps.Where(bundle => before.Stamps.GetValueOrDefault(bundle.Key) != bundle.Value);
            after.WriteBundles(changes, changedBundles.Select(bundle => bundle.Key));
            after.WriteManifest(changes);
            Write($"{changes}/{VersionConst.RawFileRecordName}", Encoding.UTF8.GetBytes(after.ListAssets(patchedVersion.Revision)));
            content.AddPatch(patchedVersion, changes);
            Directory.Delete(changes, recursive: true);
            before = after;
        }
        // The expansion file is empty because desktop clients need none, but the configuration has to name it.
        content.SetExpansionFile([]);
        content.Save();
    }

    /// <summary>Returns the folders of the patches, in the order of their revisions.</summary>
    IEnumerable<string> PatchFolders() =>
        Directory.Exists($"{sample}/patches") ? Directory.GetDirectories($"{sample}/patches").OrderBy(RevisionOf) : [];

    /// <summary>
    /// Makes a version from a time: the days since 2026 and the seconds of the day. Seconds are needed because a developer may build
    /// several times in a minute.
    /// </summary>
    internal static AppVersion VersionAt(DateTime time) =>
        new(1, (time - new DateTime(2026, 1, 1)).Days, (int)time.TimeOfDay.TotalSeconds, 0);

    /// <summary>Returns the revision to which a patch leads, which is the name of its folder.</summary>
    static int RevisionOf(string folder) => int.Parse(Path.GetFileName(folder), CultureInfo.InvariantCulture);

    /// <summary>Returns a digest of all source files and tools. It is different as soon as one of them has changed.</summary>
    string MakeStamp()
    {
        var text = new StringBuilder(toolVersions).Append(SourceFile.StampOf($"{sample}/configuration.json"));
        foreach (var folder in (string[])["assets", "scenes", "fonts", "scripts", "tables", "patches", "served"])
            foreach (var file in FilesIn($"{sample}/{folder}").Order(StringComparer.Ordinal))
                text.Append(Path.GetRelativePath(sample, file)).Append(SourceFile.StampOf(file));
        return Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text.ToString())));
    }

    /// <summary>Returns a text that changes whenever one of the assemblies with these types is compiled again.</summary>
    static string Versions(params IEnumerable<Type> types) => string.Concat(types.Select(type => type.Module.ModuleVersionId));

    static IEnumerable<string> FilesIn(string folder) =>
        Directory.Exists(folder) ? Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories) : [];

    /// <summary>Deletes a folder with its files and makes an empty one.</summary>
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

    /// <summary>The results of the last build. They are stored in a file for the next build.</summary>
    sealed class State
    {
        /// <summary>The digest of all sources and tools after a complete build, or an empty text after one that failed.</summary>
        public string Stamp = "";

        /// <summary>A key for each finished bundle: its name, the digest of its sources, and the versions of the tools.</summary>
        public List<string> Bundles = [];
    }
}
