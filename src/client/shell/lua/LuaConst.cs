namespace Trelm.Shell;

/// <summary>Where scripts lie.</summary>
public static class LuaConst
{
    /// <summary>Prefix of the script bundles and of every script's asset path.</summary>
    public const string LuaPrefixPath = "assets/temp/lua";

    /// <summary>Root of loose script files, outside the bundle mode.</summary>
    public static string luaDir => App.DataPath + "/Lua";
}
