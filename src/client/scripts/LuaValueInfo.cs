namespace Trelm.Scripts;

/// <summary>A value of the client written as text, for the scripts' value inspector.</summary>
[Exposed]
public sealed class LuaValueInfo
{
    public string? name = "", valueType = "", valueStr = "";
    public bool isValue;
}
