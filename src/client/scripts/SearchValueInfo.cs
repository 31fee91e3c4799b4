namespace Trelm.Scripts;

/// <summary>A search result of the value inspector in the scripts.</summary>
[Exposed]
public sealed class SearchValueInfo
{
    public object? value;
    public string? key = "";
    public LuaValueInfo? luaValueInfo;
}
