using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Trelm.Bindings;

/// <summary>One overload of a method or constructor, as scripts call it. Generates the C# code that calls it.</summary>
sealed class Overload
{
    /// <summary>The class before the dot when C# code calls a static method, or after "new" for a constructor.</summary>
    readonly string owner;

    /// <summary>True for an extension method.</summary>
    readonly bool isExtension;

    /// <summary>
    /// The parameters for which scripts pass a value. Parameters marked as out are not among them, because they are results for scripts.
    /// </summary>
    readonly List<IParameterSymbol> arguments;

    /// <summary>Prepares the code for a call from scripts.</summary>
    /// <param name="method">The method or constructor.</param>
    /// <param name="target">The class through which scripts call the method.</param>
    /// <param name="isExtension">True for an extension method, which scripts call like a member of the class that it extends.</param>
    public Overload(IMethodSymbol method, INamedTypeSymbol target, bool isExtension = false)
    {
        Method = method;
        this.isExtension = isExtension;
        owner = TypeText(isExtension ? method.ContainingType : target);
        Target = target;
        HasSelf = !method.IsStatic && method.MethodKind != MethodKind.Constructor;
        arguments = [.. method.Parameters.Where(parameter => parameter.RefKind != RefKind.Out)];
    }

    public IMethodSymbol Method { get; }

    /// <summary>The class through which scripts call the method.</summary>
    public INamedTypeSymbol Target { get; }

    /// <summary>True if the first argument from Lua is the object whose method is called.</summary>
    public bool HasSelf { get; }

    /// <summary>True if scripts call the method on an object, as in "unit:Hit(5)".</summary>
    public bool IsMember => HasSelf || isExtension;

    /// <summary>Number of results for scripts: the returned value, and the values of parameters marked as out or ref.</summary>
    public int ResultCount
    {
        get
        {
            var changedParameters = Method.Parameters.Count(parameter => parameter.RefKind is RefKind.Out or RefKind.Ref);
            return ReturnsValue ? changedParameters + 1 : changedParameters;
        }
    }

    /// <summary>The full name that scripts use, such as "Unit.Hit".</summary>
    public string Path => $"{Marks.PathOf(Target)}.{(IsConstructor ? "New" : Marks.NameOf(Method))}";

    /// <summary>The name and parameters for error messages, such as "Unit.Hit(self, damage)".</summary>
    public string Signature
    {
        get
        {
            var names = arguments.Select(argument => argument.Name);
            if (HasSelf) names = names.Prepend("self");
            return $"{Path}({string.Join(", ", names)})";
        }
    }

    /// <summary>The rank of each parameter type, see <see cref="ScriptKind.Rank"/>. Overloads with lower ranks are tried first.</summary>
    public IEnumerable<int> Ranks => arguments.Select(argument => ScriptKind.Rank(argument.Type));

    bool IsConstructor => Method.MethodKind == MethodKind.Constructor;
    bool ReturnsValue => IsConstructor || !Method.ReturnsVoid;

    /// <summary>Number of arguments before the parameters: 1 for the object itself, or 0.</summary>
    int SelfCount => HasSelf ? 1 : 0;

    int MinArguments => SelfCount + arguments.Count(argument => !argument.IsOptional && !argument.IsParams);
    int MaxArguments => TakesAnyNumber ? int.MaxValue : SelfCount + arguments.Count;
    bool TakesAnyNumber => arguments.Count > 0 && arguments[arguments.Count - 1].IsParams;

    /// <summary>
    /// Returns true when a call could mean either of two overloads: both accept the same number of arguments, and the arguments that they
    /// require are of the same kinds.
    /// </summary>
    public bool Overlaps(Overload other)
    {
        if (MaxArguments < other.MinArguments || other.MaxArguments < MinArguments) return false;
        var sharedCount = System.Math.Max(MinArguments, other.MinArguments);
        return Kinds().Take(sharedCount).SequenceEqual(other.Kinds().Take(sharedCount));
    }

    /// <summary>Returns a C# condition that is true when the arguments from Lua fit this overload.</summary>
    public string Condition()
    {
        var tests = new List<string>();
        if (MaxArguments == int.MaxValue) tests.Add($"count >= {MinArguments}");
        else if (MaxArguments == MinArguments) tests.Add($"count == {MinArguments}");
        else tests.Add($"count is >= {MinArguments} and <= {MaxArguments}");

        if (HasSelf) tests.Add($"lua.Fits<{owner}>(1)");
        for (var i = 0; i < arguments.Count; i++)
        {
            // A params list takes all remaining arguments, of which there may be none. Their types are checked when the list is read.
            if (arguments[i].IsParams) continue;
            var position = PositionOf(i);
            var test = $"lua.Fits<{TypeText(arguments[i].Type)}>({position})";
            tests.Add(arguments[i].IsOptional ? $"(lua.IsNil({position}) || {test})" : test);
        }
        return string.Join(" && ", tests);
    }

    /// <summary>Returns the C# statements that read the arguments from Lua, call the method and push its results.</summary>
    public IEnumerable<string> Body()
    {
        var passed = new List<string>();
        var results = new List<string>();
        if (HasSelf) yield return ReadSelf(Target);
        foreach (var parameter in Method.Parameters)
        {
            var local = "p" + parameter.Ordinal;
            if (parameter.RefKind is RefKind.Out or RefKind.Ref) results.Add(local);
            if (parameter.RefKind == RefKind.Out)
            {
                passed.Add($"out var {local}");
                continue;
            }
            var position = PositionOf(arguments.IndexOf(parameter));
            yield return $"var {local} = {ReadParameter(parameter, position)};";
            passed.Add(parameter.RefKind == RefKind.Ref ? $"ref {local}" : local);
        }
        var list = string.Join(", ", passed);
        var call = IsConstructor ? $"new {owner}({list})" : $"{(HasSelf ? "self" : owner)}.{Escape(Method.Name)}({list})";
        yield return ReturnsValue ? $"lua.Push({call});" : $"{call};";
        foreach (var result in results) yield return $"lua.Push({result});";
        yield return $"return {ResultCount};";
    }

    /// <summary>Returns the C# statement that reads the object whose method is called.</summary>
    public static string ReadSelf(INamedTypeSymbol type) =>
        type.IsValueType ? $"ref var self = ref lua.SelfStruct<{TypeText(type)}>();" : $"var self = lua.Self<{TypeText(type)}>();";

    /// <summary>
    /// Returns the C# expression that reads an argument from Lua. Scripts can pass nil for types that are declared as nullable, and for all
    /// engine objects, because these can be destroyed at any time.
    /// </summary>
    public static string ReadArgument(ITypeSymbol type, int position, bool allowsNull = false)
    {
        var isNullable = allowsNull || type.NullableAnnotation == NullableAnnotation.Annotated;
        var acceptsNil = type.IsReferenceType && (isNullable || IsEngineObject(type));
        return $"lua.{(acceptsNil ? "GetOrNil" : "Get")}<{TypeText(type)}>({position})";
    }

    /// <summary>Returns the full name of a type in C#.</summary>
    public static string TypeText(ITypeSymbol type) =>
        type.WithNullableAnnotation(NullableAnnotation.None).ToDisplayString(SymbolDisplayFormat.FullyQualifiedFormat);

    /// <summary>Returns the name as it is written in C#. A name that is a keyword begins with "@".</summary>
    public static string Escape(string name) => SyntaxFacts.GetKeywordKind(name) == SyntaxKind.None ? name : "@" + name;

    /// <summary>Returns the position of one of the <see cref="arguments"/> on the Lua stack, which begins with 1.</summary>
    int PositionOf(int argumentIndex) => SelfCount + argumentIndex + 1;

    /// <summary>Returns true for game objects, components and assets.</summary>
    static bool IsEngineObject(ITypeSymbol type) =>
        Marks.Bases(type).Any(parent => parent.ToDisplayString() == "Trelm.Engine.EngineObject");

    /// <summary>Returns the C# expression that reads the value for a parameter, or its default value if the argument is missing.</summary>
    static string ReadParameter(IParameterSymbol parameter, int position)
    {
        if (parameter.IsParams) return $"lua.Rest<{TypeText(((IArrayTypeSymbol)parameter.Type).ElementType)}>({position})";
        var read = ReadArgument(parameter.Type, position);
        return parameter.IsOptional ? $"lua.IsNil({position}) ? {DefaultValue(parameter)} : {read}" : read;
    }

    /// <summary>Returns the C# expression for the default value of an optional parameter.</summary>
    static string DefaultValue(IParameterSymbol parameter)
    {
        var type = TypeText(parameter.Type);
        return parameter.ExplicitDefaultValue switch
        {
            null => $"default({type})",
            double.NaN or float.NaN => "float.NaN",
            double.PositiveInfinity or float.PositiveInfinity => "float.PositiveInfinity",
            double.NegativeInfinity or float.NegativeInfinity => "float.NegativeInfinity",
            float number => number.ToString("R", CultureInfo.InvariantCulture) + "f",
            var value => $"({type})({SymbolDisplay.FormatPrimitive(value, quoteStrings: true, useHexadecimalNumbers: false)})",
        };
    }

    /// <summary>Returns the kind of each argument, see <see cref="ScriptKind.Of"/>, beginning with the object itself.</summary>
    IEnumerable<string?> Kinds()
    {
        if (HasSelf) yield return ScriptKind.Of(Target);
        foreach (var argument in arguments) yield return ScriptKind.Of(argument.Type);
    }
}
