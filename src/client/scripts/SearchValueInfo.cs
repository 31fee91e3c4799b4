namespace Trelm.Scripts;

/// <summary>A value that a search has found. The value inspector, a debugging tool in the scripts, lists such results.</summary>
[Exposed]
public sealed class SearchValueInfo
{
    public object? value;
    public string? key = "";
    public LuaValueInfo? luaValueInfo;
}
