namespace Trelm.Scripts;

/// <summary>A list of script names. <see cref="LuaMgr.enablePrecompile"/> creates an empty global table for each of them.</summary>
public sealed class LuaCodebase : EngineObject
{
    public string[] scripts = [];
}
