namespace Trelm.Engine;

/// <summary>Makes a field that is not public, or a property, part of templates and copies. Public fields are so by themselves.</summary>
/// <param name="name">What templates call it; its own name when left out.</param>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class SerialisedAttribute(string? name = null) : Attribute
{
    public string? Name => name;
}
