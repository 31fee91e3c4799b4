namespace Trelm.Foundation;

/// <summary>The name of a type and the names of its properties.</summary>
public sealed class TypeProperties
{
    public string type = "";
    public List<string> propertyNames = [];
}
