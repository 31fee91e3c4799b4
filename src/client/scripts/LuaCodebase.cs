namespace Trelm.Scripts;

/// <summary>Lists scripts by name, for a start that prepares a table for each.</summary>
public sealed class LuaCodebase : EngineObject
{
    public string[] scripts = [];
}
