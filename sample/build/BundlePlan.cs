using Trelm.Foundation;

namespace Trelm.Sample.Build;

/// <summary>
/// Decides which asset bundle each source file goes into: there is one for each folder, one for each scene, and some for scripts.
/// </summary>
static class BundlePlan
{
    public const string SceneEnding = ".zorab";
    const string FolderEnding = "_assetbundle", ScriptEnding = ".zorab3d";

    /// <summary>The bundle of the scene that stays open for as long as the game runs.</summary>
    public static readonly string GameScene = GameConst.GameScenesRelativeRootDir.ToLowerInvariant() + "battlemap" + FolderEnding;

    static readonly string resources = GameConst.GameResourceRelativeRootDir.ToLowerInvariant();

    /// <summary>
    /// The script bundles. The client waits for each of them, so even those without scripts are made. The script "logic/army.lua" goes into
    /// "lua_logic". Scripts whose folder has no bundle of its own go into "lua".
    /// </summary>
    static readonly string[] scriptBundles =
    [
        "lua", "lua_cjson", "lua_ecs", "lua_logic", "lua_lpeg", "lua_lua-pb", "lua_gamedata", "lua_misc",
        "lua_protobuf", "lua_protos", "lua_socket", "lua_system", "lua_zorabengine", "lua_utils",
    ];

    public static SortedDictionary<string, List<SourceFile>> Group(IEnumerable<SourceFile> files)
    {
        var bundles = new SortedDictionary<string, List<SourceFile>>(StringComparer.Ordinal);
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

    /// <summary>True for a file that is installed as it is, outside of any bundle.</summary>
    public static bool IsBuiltIn(SourceFile file) => file.Path.StartsWith(resources, StringComparison.Ordinal);

    /// <summary>Returns the path at which a file without a bundle is installed. Only the folders in this path are in lower case.</summary>
    public static string BuiltInName(SourceFile file)
    {
        var folder = file.Path[resources.Length..(file.Path.LastIndexOf('/') + 1)];
        return folder + file.Name + Path.GetExtension(file.Path);
    }

    static string BundleOf(SourceFile file)
    {
        if (file.Path.StartsWith(SourceTree.ScriptPrefix, StringComparison.Ordinal))
        {
            var folder = "lua_" + file.Path[SourceTree.ScriptPrefix.Length..].Split('/')[0];
            return ScriptBundle(scriptBundles.Contains(folder) ? folder : "lua");
        }
        var isScene = file.Path.EndsWith(SceneEnding, StringComparison.Ordinal);
        return (isScene ? file.Path[..^SceneEnding.Length] : file.Folder) + FolderEnding;
    }

    static string ScriptBundle(string name) => SourceTree.ScriptPrefix + name + ScriptEnding;
}
