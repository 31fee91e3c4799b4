namespace Trelm.Foundation;

/// <summary>A property with a name, a value that is stored as text, and the type of this value.</summary>
public sealed class CustomProperty(CustomProperty.PropertyType type, string key, string value)
{
    /// <summary>The type to which the text of a value has to be converted.</summary>
    public enum PropertyType { FLOAT = 0, INT = 1, BOOL = 2, STRING = 3 }

    public PropertyType type = type;
    public string key = key, value = value;
}
