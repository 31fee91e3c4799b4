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
            case SpecialType.System_String: return "text";
            case SpecialType.System_Char or SpecialType.System_Decimal or SpecialType.System_IntPtr or SpecialType.System_UIntPtr:
                return null;
        }
        // All numbers are one kind, because a parameter for integers also accepts numbers with a fraction.
        if (IsNumber(type)) return "number";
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
        // Only the order of these numbers matters. The rank of a class becomes lower with each of its base classes, so a derived class
        // comes before its base class.
        if (type.SpecialType == SpecialType.System_Object) return 1000;
        if (type.TypeKind == TypeKind.Interface) return 900;
        if (type.TypeKind == TypeKind.Class) return 500 - Marks.Bases(type).Count();
        // Among the other types, numbers come last. So if a number fits both an enum and an int, the overload with the enum is called.
        return IsNumber(type) ? 1 : 0;
    }

    /// <summary>Returns the kind of a list, or null if its items cannot be passed.</summary>
    static string? ListOf(ITypeSymbol item) => Of(item) is { } kind ? $"list of {kind}" : null;

    /// <summary>Returns true for a List and the interfaces that it implements.</summary>
    static bool IsList(INamedTypeSymbol type) =>
        type.TypeArguments.Length == 1
        && type.Name is "List" or "IList" or "IReadOnlyList" or "ICollection" or "IReadOnlyCollection" or "IEnumerable";

    static bool IsNumber(ITypeSymbol type) =>
        type.SpecialType is >= SpecialType.System_SByte and <= SpecialType.System_UInt64
            or SpecialType.System_Single or SpecialType.System_Double;
}
