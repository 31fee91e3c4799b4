namespace Trelm.Foundation;

/// <summary>A named value that is stored as text, and the type of this value.</summary>
public sealed class CustomProperty(CustomProperty.PropertyType type, string key, string value)
{
    public enum PropertyType { FLOAT = 0, INT = 1, BOOL = 2, STRING = 3 }

    public PropertyType type = type;
    public string key = key, value = value;
}
