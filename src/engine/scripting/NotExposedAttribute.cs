namespace Trelm.Engine;

/// <summary>Hides a member of an exposed class, or one accessor of an exposed property, from scripts.</summary>
[AttributeUsage(AttributeTargets.Constructor | AttributeTargets.Method | AttributeTargets.Property | AttributeTargets.Field
    | AttributeTargets.Event | AttributeTargets.Enum | AttributeTargets.Class | AttributeTargets.Struct, Inherited = false)]
public sealed class NotExposedAttribute : Attribute;
