namespace Trelm.Shell;

/// <summary>Owns the Lua state: all rules and screens of the game run in it.</summary>
public sealed partial class LuaMgr
{
    /// <summary>None before the first start, and while the scripts are being replaced.</summary>
    public LuaState? luaState { get; internal set; }
}
