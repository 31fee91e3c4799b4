namespace Trelm.Engine;

/// <summary>
/// Marks a property or a non-public field that templates can set and copies take over. Public fields don't need this mark.
/// </summary>
/// <param name="name">The name in templates, if it differs from the name in the code.</param>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class SerialisedAttribute(string? name = null) : Attribute
{
    public string? Name => name;
}
