namespace Trelm.Scripts;

/// <summary>A list of script names. At the start, an empty global table is made for each of them.</summary>
public sealed class LuaCodebase : EngineObject
{
    public string[] scripts = [];
}
