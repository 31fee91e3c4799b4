namespace Trelm.Scripts;

/// <summary>A value of the client as text, for the value inspector in the scripts.</summary>
[Exposed]
public sealed class LuaValueInfo
{
    public string? name = "", valueType = "", valueStr = "";
    public bool isValue;
}
