using System.Collections.Generic;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Trelm.Bindings;

/// <summary>Reads the attributes that say which types and members scripts can use, and by which names.</summary>
static class Marks
{
    public const string Exposed = "Trelm.Engine.ExposedAttribute";
    const string NotExposed = "Trelm.Engine.NotExposedAttribute", ScriptName = "Trelm.Engine.ScriptNameAttribute";

    public static bool IsMarked(ISymbol symbol) => Has(symbol, Exposed);

    /// <summary>True for a member that is marked itself, and for a public member of a marked class.</summary>
    public static bool IsExposed(ISymbol member)
    {
        if (IsLeftOut(member)) return false;
        return IsMarked(member) || member.DeclaredAccessibility == Accessibility.Public && IsMarked(member.ContainingType);
    }

    public static bool IsLeftOut(ISymbol symbol) => Has(symbol, NotExposed);

    /// <summary>True for a property that can be set to null, although reading it never returns null.</summary>
    public static bool AllowsNull(ISymbol member) => Has(member, "System.Diagnostics.CodeAnalysis.AllowNullAttribute");

    public static string NameOf(ISymbol symbol) => GivenName(symbol) ?? symbol.Name;

    /// <summary>The name of a type as scripts write it, including the classes that contain it.</summary>
    public static string PathOf(INamedTypeSymbol type) =>
        GivenName(type) ?? (type.ContainingType is { } outer ? PathOf(outer) + "." + type.Name : type.Name);

    /// <summary>The base classes of a type, starting with the nearest one.</summary>
    public static IEnumerable<INamedTypeSymbol> Bases(ITypeSymbol type)
    {
        for (var parent = type.BaseType; parent is not null; parent = parent.BaseType) yield return parent;
    }

    static string? GivenName(ISymbol symbol) => Find(symbol, ScriptName)?.ConstructorArguments[0].Value as string;

    static bool Has(ISymbol symbol, string attribute) => Find(symbol, attribute) is not null;

    static AttributeData? Find(ISymbol symbol, string attribute) =>
        symbol.GetAttributes().FirstOrDefault(data => data.AttributeClass?.ToDisplayString() == attribute);
}
