namespace Trelm.Engine;

/// <summary>
/// The name under which scripts know a class or a member, where it is not the one in the code.
/// A dot puts a class into a module table: <c>[ScriptName("Hexagons.Updatable")]</c>. Nested types carry their outer class by themselves.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Enum | AttributeTargets.Method
    | AttributeTargets.Property | AttributeTargets.Field | AttributeTargets.Event, Inherited = false)]
public sealed class ScriptNameAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}
