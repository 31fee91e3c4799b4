namespace Trelm.Engine;

/// <summary>
/// Gives a class or a member another name in scripts than in the code. A dot puts a class into the table of a module:
/// <c>[ScriptName("Hexagons.Updatable")]</c>. Without this attribute, a nested type is in the table of its outer class.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Enum | AttributeTargets.Method
    | AttributeTargets.Property | AttributeTargets.Field | AttributeTargets.Event, Inherited = false)]
public sealed class ScriptNameAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}
