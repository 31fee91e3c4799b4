using Trelm.Foundation;

namespace Trelm.Scripts;

/// <summary>The folders that contain scripts.</summary>
public static class LuaConst
{
    /// <summary>The folder of the script bundles, which is also the beginning of the asset path of every script.</summary>
    public const string LuaPrefixPath = "assets/temp/lua";

    public const string osDir = GameConst.OsDir;

    /// <summary>The folder of single script files, which are used when the game does not load its assets from bundles.</summary>
    public static string luaDir => App.DataPath + "/Lua";

    /// <summary>The folder of the script bundles that a content update has downloaded.</summary>
    public static string LuaPersistentDir => $"{App.PersistentDataPath}/{osDir}/{LuaPrefixPath}";
    /// <summary>The folder of the script bundles that belong to the installed package.</summary>
    public static string LuaStreamingDir => $"{App.DataPath}/StreamingAssets/{osDir}/{LuaPrefixPath}";
}
