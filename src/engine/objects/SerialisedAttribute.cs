namespace Trelm.Engine;

/// <summary>Makes a field that is not public, or a property, part of templates and copies. Public fields are so by themselves.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class SerialisedAttribute : Attribute;
