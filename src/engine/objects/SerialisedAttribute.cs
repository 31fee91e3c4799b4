namespace Trelm.Engine;

/// <summary>Includes a property, or a field that is not public, in templates and copies. Public fields are always included.</summary>
/// <param name="name">The name in templates, if it differs from the name in the code.</param>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class SerialisedAttribute(string? name = null) : Attribute
{
    public string? Name => name;
}
