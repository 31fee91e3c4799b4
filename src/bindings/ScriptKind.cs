using System.Linq;
using Microsoft.CodeAnalysis;

namespace Trelm.Bindings;

/// <summary>
/// Tells what the types of C# become in Lua. This decides whether a type can be passed to scripts and back, and which overload of a method
/// a script calls.
/// </summary>
static class ScriptKind
{
    /// <summary>
    /// Returns the kind of Lua value that a type becomes, or null if the type cannot be passed. Scripts cannot choose between two overloads
    /// whose parameters are of the same kind.
    /// </summary>
    /// <remarks>
    /// All numbers have the same type in Lua. Number types are still different kinds, because each accepts other values: an overload with
    /// an int only fits whole numbers in its range.
    /// </remarks>
    public static string? Of(ITypeSymbol type)
    {
        if (type.TypeKind is TypeKind.Pointer or TypeKind.FunctionPointer or TypeKind.TypeParameter || type.IsRefLikeType) return null;
        if (type is IArrayTypeSymbol array)
        {
            if (array.Rank > 1) return null;
            // Lua strings can hold any bytes, so an array of bytes is passed as a string.
            return array.ElementType.SpecialType == SpecialType.System_Byte ? "text" : ListOf(array.ElementType);
        }
        // All enums are one kind, because scripts can pass a number for any of them. It is not the kind of an int, because scripts can also
        // pass the name of an enum's value.
        if (type.TypeKind == TypeKind.Enum) return "enum";
        if (type.TypeKind == TypeKind.Delegate) return "function";
        switch (type.SpecialType)
        {
            case SpecialType.System_Single or SpecialType.System_Double: return "real";
            case SpecialType.System_String: return "text";
            case SpecialType.System_Char or SpecialType.System_Decimal or SpecialType.System_IntPtr or SpecialType.System_UIntPtr:
                return null;
        }
        if (Width(type) > 0) return "whole" + Width(type);
        if (type is INamedTypeSymbol { IsGenericType: true } generic)
        {
            if (generic.OriginalDefinition.SpecialType == SpecialType.System_Nullable_T) return Of(generic.TypeArguments[0]);
            if (IsList(generic)) return ListOf(generic.TypeArguments[0]);
            if (generic.TypeArguments.Any(argument => argument.TypeKind == TypeKind.TypeParameter)) return null;
        }
        // Every other type is a kind of its own. A nullable type has the same kind as the type itself.
        return type.WithNullableAnnotation(NullableAnnotation.None).ToDisplayString();
    }

    /// <summary>
    /// Returns the rank of a parameter type among overloads. Types that accept fewer values have a lower rank and are tried first, so that
    /// a more general type does not take their calls.
    /// </summary>
    public static int Rank(ITypeSymbol type)
    {
        // Only the order of these numbers matters. Whole numbers have ranks up to 8, by their range (see Width). The rank of a class
        // becomes lower with each of its base classes, so a derived class comes before its base class. Types without a rank of their own,
        // such as arrays, have the rank 0.
        if (type.SpecialType == SpecialType.System_Object) return 1000;
        if (type.TypeKind == TypeKind.Interface) return 900;
        // An int has the rank 5. So if a number fits both an enum and an int, the overload with the enum is called.
        if (type.TypeKind == TypeKind.Enum) return 4;
        if (type.SpecialType is SpecialType.System_Single or SpecialType.System_Double) return 20;
        return type.TypeKind == TypeKind.Class ? 500 - Marks.Bases(type).Count() : Width(type);
    }

    /// <summary>Returns the kind of a list, or null if its items cannot be passed.</summary>
    static string? ListOf(ITypeSymbol item) => Of(item) is { } kind ? $"list of {kind}" : null;

    /// <summary>Returns true for a List and the interfaces that it implements.</summary>
    static bool IsList(INamedTypeSymbol type) =>
        type.TypeArguments.Length == 1
        && type.Name is "List" or "IList" or "IReadOnlyList" or "ICollection" or "IReadOnlyCollection" or "IEnumerable";

    /// <summary>Returns a number that grows with the range of a whole number type, or 0 for all other types.</summary>
    static int Width(ITypeSymbol type) => type.SpecialType switch
    {
        SpecialType.System_SByte => 1,
        SpecialType.System_Byte => 2,
        SpecialType.System_Int16 => 3,
        SpecialType.System_UInt16 => 4,
        SpecialType.System_Int32 => 5,
        SpecialType.System_UInt32 => 6,
        SpecialType.System_Int64 => 7,
        SpecialType.System_UInt64 => 8,
        _ => 0,
    };
}
