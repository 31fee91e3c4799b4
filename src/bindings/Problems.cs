using Microsoft.CodeAnalysis;

namespace Trelm.Bindings;

/// <summary>The compiler errors for types and members that cannot be exposed to scripts.</summary>
static class Problems
{
    public static readonly DiagnosticDescriptor Hidden = Make("SCRIPT001",
        "'{0}' can't be exposed to scripts because it is {1}: "
        + "make it public or internal, or expose a method that calls it");

    public static readonly DiagnosticDescriptor Generic = Make("SCRIPT002",
        "'{0}' can't be exposed to scripts because it is generic: "
        + "mark it [NotExposed], or expose a method with fixed types that calls it");

    public static readonly DiagnosticDescriptor Unfit = Make("SCRIPT003",
        "'{0}' can't be exposed to scripts because Lua has no value for the type '{1}': "
        + "mark it [NotExposed], or expose a method with other types that calls it");

    public static readonly DiagnosticDescriptor Ambiguous = Make("SCRIPT004",
        "Scripts can't tell '{0}' from '{1}': "
        + "mark one of them [NotExposed], or give it another name with [ScriptName]");

    public static readonly DiagnosticDescriptor Indexer = Make("SCRIPT005",
        "'{0}' can't be exposed to scripts because it is an indexer: "
        + "mark it [NotExposed], or expose a method that calls it");

    public static readonly DiagnosticDescriptor SameName = Make("SCRIPT006",
        "'{0}' has the script name of '{1}': give one of them another with [ScriptName]");

    static DiagnosticDescriptor Make(string id, string message) =>
        new(id, "A member can't be exposed to scripts", message, "Scripting", DiagnosticSeverity.Error, isEnabledByDefault: true);
}
