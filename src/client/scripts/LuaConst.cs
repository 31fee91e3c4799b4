using Trelm.Foundation;

namespace Trelm.Scripts;

/// <summary>Where scripts lie.</summary>
public static class LuaConst
{
    /// <summary>Prefix of the script bundles and of every script's asset path.</summary>
    public const string LuaPrefixPath = "assets/temp/lua";

    public const string osDir = GameConst.OsDir;

    /// <summary>Root of loose script files, outside the bundle mode.</summary>
    public static string luaDir => App.DataPath + "/Lua";

    public static string LuaPersistentDir => $"{App.PersistentDataPath}/{osDir}/{LuaPrefixPath}";
    public static string LuaStreamingDir => $"{App.DataPath}/StreamingAssets/{osDir}/{LuaPrefixPath}";
}
