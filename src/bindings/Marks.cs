using System.Collections.Generic;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Trelm.Bindings;

/// <summary>Reads the attributes that tell which types and members scripts can use, and their names in scripts.</summary>
static class Marks
{
    public const string Exposed = "Trelm.Engine.ExposedAttribute";
    const string NotExposed = "Trelm.Engine.NotExposedAttribute", ScriptName = "Trelm.Engine.ScriptNameAttribute";

    /// <summary>Returns true when the type or member itself is marked with [Exposed].</summary>
    public static bool IsMarked(ISymbol symbol) => Has(symbol, Exposed);

    /// <summary>Returns true when scripts can use the member: it is marked itself, or it is a public member of a marked class.</summary>
    public static bool IsExposed(ISymbol member)
    {
        if (IsLeftOut(member)) return false;
        return IsMarked(member) || member.DeclaredAccessibility == Accessibility.Public && IsMarked(member.ContainingType);
    }

    /// <summary>Returns true when the member is marked with [NotExposed].</summary>
    public static bool IsLeftOut(ISymbol symbol) => Has(symbol, NotExposed);

    /// <summary>
    /// Returns true when the member is marked with [AllowNull]: it can be set to null, although reading it never returns null.
    /// </summary>
    public static bool AllowsNull(ISymbol member) => Has(member, "System.Diagnostics.CodeAnalysis.AllowNullAttribute");

    /// <summary>Returns the name of a type or member in scripts.</summary>
    public static string NameOf(ISymbol symbol) => GivenName(symbol) ?? symbol.Name;

    /// <summary>Returns the full name of a type in scripts. For a nested type, it begins with the name of the outer class.</summary>
    public static string PathOf(INamedTypeSymbol type) =>
        GivenName(type) ?? (type.ContainingType is { } outer ? PathOf(outer) + "." + type.Name : type.Name);

    /// <summary>Returns the base classes of a type, starting with the nearest one.</summary>
    public static IEnumerable<INamedTypeSymbol> Bases(ITypeSymbol type)
    {
        for (var parent = type.BaseType; parent is not null; parent = parent.BaseType) yield return parent;
    }

    /// <summary>Returns the name that the attribute [ScriptName] gives, or null if there is no such attribute.</summary>
    static string? GivenName(ISymbol symbol) => Find(symbol, ScriptName)?.ConstructorArguments[0].Value as string;

    static bool Has(ISymbol symbol, string attribute) => Find(symbol, attribute) is not null;

    static AttributeData? Find(ISymbol symbol, string attribute) =>
        symbol.GetAttributes().FirstOrDefault(data => data.AttributeClass?.ToDisplayString() == attribute);
}
