using Trelm.Foundation;

namespace Trelm.Sample.Build;

/// <summary>
/// Decides which bundle contains each asset. There is a bundle for each folder, one for each scene, and some for the scripts.
/// </summary>
static class BundlePlan
{
    public const string SceneEnding = ".zorab";
    const string FolderEnding = "_assetbundle", ScriptEnding = ".zorab3d";

    /// <summary>The bundle that contains the scene "BattleMap". This scene stays open while the game runs.</summary>
    public static readonly string GameScene = GameConst.GameScenesRelativeRootDir.ToLowerInvariant() + "battlemap" + FolderEnding;

    /// <summary>Folder of the files that are installed without a bundle.</summary>
    static readonly string resources = GameConst.GameResourceRelativeRootDir.ToLowerInvariant();

    /// <summary>
    /// The bundles of the scripts. The client waits for each of them, so they are all made, even without any script. The script
    /// "logic/army.lua" is in the bundle "lua_logic". Scripts whose folder has no bundle are in "lua".
    /// </summary>
    static readonly string[] scriptBundles =
    [
        "lua", "lua_cjson", "lua_ecs", "lua_logic", "lua_lpeg", "lua_lua-pb", "lua_gamedata", "lua_misc",
        "lua_protobuf", "lua_protos", "lua_socket", "lua_system", "lua_zorabengine", "lua_utils",
    ];

    /// <summary>
    /// Returns the assets of each bundle, by the name of the bundle. Files that are installed without a bundle are left out.
    /// </summary>
    public static SortedDictionary<string, List<SourceFile>> Group(IEnumerable<SourceFile> files)
    {
        var bundles = new SortedDictionary<string, List<SourceFile>>(StringComparer.Ordinal);
        // Add the bundles of the scripts first, because the client needs all of them, even those without any script.
        foreach (var name in scriptBundles) bundles.Add(ScriptBundle(name), []);
        foreach (var file in files)
        {
            if (IsBuiltIn(file)) continue;
            var bundle = BundleOf(file);
            if (!bundles.TryGetValue(bundle, out var members))
            {
                members = [];
                bundles.Add(bundle, members);
            }
            members.Add(file);
        }
        return bundles;
    }

    /// <summary>Returns true for a file that is installed without a bundle.</summary>
    public static bool IsBuiltIn(SourceFile file) => file.Path.StartsWith(resources, StringComparison.Ordinal);

    /// <summary>
    /// Returns the path at which a file without a bundle is installed. The name of the file keeps its capital letters, while the folders
    /// are in lower case.
    /// </summary>
    public static string BuiltInName(SourceFile file)
    {
        var folder = file.Path[resources.Length..(file.Path.LastIndexOf('/') + 1)];
        return folder + file.Name + Path.GetExtension(file.Path);
    }

    /// <summary>Returns the name of the bundle that contains an asset.</summary>
    static string BundleOf(SourceFile file)
    {
        if (file.Path.StartsWith(SourceTree.ScriptPrefix, StringComparison.Ordinal))
        {
            // The script "logic/army.lua" is in the bundle "lua_logic". Scripts whose folder has no bundle are in "lua".
            var topFolder = file.Path[SourceTree.ScriptPrefix.Length..].Split('/')[0];
            var folderBundle = "lua_" + topFolder;
            return ScriptBundle(scriptBundles.Contains(folderBundle) ? folderBundle : "lua");
        }
        var isScene = file.Path.EndsWith(SceneEnding, StringComparison.Ordinal);
        return (isScene ? file.Path[..^SceneEnding.Length] : file.Folder) + FolderEnding;
    }

    /// <summary>Returns the full name of one of the <see cref="scriptBundles"/>.</summary>
    static string ScriptBundle(string name) => SourceTree.ScriptPrefix + name + ScriptEnding;
}
