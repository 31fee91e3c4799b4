namespace Trelm.Scripts;

/// <summary>One find of the scripts' value inspector.</summary>
[Exposed]
public sealed class SearchValueInfo
{
    public object? value;
    public string? key = "";
    public LuaValueInfo? luaValueInfo;
}
