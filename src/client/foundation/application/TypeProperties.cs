namespace Trelm.Foundation;

/// <summary>The names of a type's properties.</summary>
public sealed class TypeProperties
{
    public string type = "";
    public List<string> propertyNames = [];
}
