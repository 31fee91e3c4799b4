namespace Trelm.Engine;

/// <summary>Keeps one member of an exposed class, or one accessor of an exposed property, out of the scripts' reach.</summary>
[AttributeUsage(AttributeTargets.Constructor | AttributeTargets.Method | AttributeTargets.Property | AttributeTargets.Field
    | AttributeTargets.Event | AttributeTargets.Enum | AttributeTargets.Class | AttributeTargets.Struct, Inherited = false)]
public sealed class NotExposedAttribute : Attribute;
