using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Trelm.Bindings;

/// <summary>One overload of a method or constructor, as scripts call it.</summary>
sealed class Form
{
    readonly string owner;
    readonly bool isExtension;
    readonly List<IParameterSymbol> arguments;

    /// <param name="method">The method or constructor.</param>
    /// <param name="target">The class through which scripts call the method.</param>
    /// <param name="isExtension">True for an extension method, which scripts call like a member of the class that it extends.</param>
    public Form(IMethodSymbol method, INamedTypeSymbol target, bool isExtension = false)
    {
        Method = method;
        this.isExtension = isExtension;
        owner = TypeText(isExtension ? method.ContainingType : target);
        Target = target;
        HasSelf = !method.IsStatic && method.MethodKind != MethodKind.Constructor;
        arguments = [.. method.Parameters.Where(parameter => parameter.RefKind != RefKind.Out)];
    }

    public IMethodSymbol Method { get; }
    public INamedTypeSymbol Target { get; }

    /// <summary>True when the first argument is the object that the method belongs to.</summary>
    public bool HasSelf { get; }

    /// <summary>True when scripts call the method on an object, with a colon.</summary>
    public bool IsMember => HasSelf || isExtension;

    public int Results => (Returns ? 1 : 0) + Method.Parameters.Count(parameter => parameter.RefKind is RefKind.Out or RefKind.Ref);

    /// <summary>The full name that scripts use, such as "Unit.Hit".</summary>
    public string Path => $"{Marks.PathOf(Target)}.{(IsConstructor ? "New" : Marks.NameOf(Method))}";

    /// <summary>The name and parameters for error messages, such as "Unit.Hit(self, damage)".</summary>
    public string Signature =>
        $"{Path}({string.Join(", ", (HasSelf ? new[] { "self" } : []).Concat(arguments.Select(argument => argument.Name)))})";

    public IEnumerable<int> Ranks => arguments.Select(argument => ScriptKind.Rank(argument.Type));

    bool IsConstructor => Method.MethodKind == MethodKind.Constructor;
    bool Returns => IsConstructor || !Method.ReturnsVoid;
    int Shift => HasSelf ? 1 : 0;
    int Most => HasRest ? int.MaxValue : arguments.Count + Shift;
    int Least => arguments.Count(argument => !argument.IsOptional && !argument.IsParams) + Shift;
    bool HasRest => arguments.Count > 0 && arguments[arguments.Count - 1].IsParams;

    /// <summary>True when there are arguments that would fit both overloads, so that a call could mean either.</summary>
    public bool IsLike(Form other)
    {
        if (Most < other.Least || other.Most < Least) return false;
        var (mine, others) = (Kinds().ToList(), other.Kinds().ToList());
        var shared = System.Math.Max(Least, other.Least);
        return mine.Take(shared).SequenceEqual(others.Take(shared));
    }

    /// <summary>Returns the C# condition that is true when the arguments of a call fit this overload.</summary>
    public string Condition()
    {
        var tests = new List<string> { Most == int.MaxValue ? $"count >= {Least}" : Most == Least ? $"count == {Least}" : $"count is >= {Least} and <= {Most}" };
        if (HasSelf) tests.Add($"lua.Fits<{owner}>(1)");
        for (var i = 0; i < arguments.Count; i++)
        {
            if (arguments[i].IsParams) continue;
            var test = $"lua.Fits<{TypeText(arguments[i].Type)}>({i + 1 + Shift})";
            tests.Add(arguments[i].IsOptional ? $"(lua.IsNil({i + 1 + Shift}) || {test})" : test);
        }
        return string.Join(" && ", tests);
    }

    /// <summary>Returns the C# statements that read the arguments, call the method and push its results.</summary>
    public IEnumerable<string> Body()
    {
        var passed = new List<string>();
        var results = new List<string>();
        if (HasSelf) yield return Self(Target);
        foreach (var parameter in Method.Parameters)
        {
            var place = arguments.IndexOf(parameter) + 1 + Shift;
            var local = "p" + parameter.Ordinal;
            if (parameter.RefKind is RefKind.Out or RefKind.Ref) results.Add(local);
            if (parameter.RefKind == RefKind.Out)
            {
                passed.Add($"out var {local}");
                continue;
            }
            yield return $"var {local} = {Read(parameter, place)};";
            passed.Add(parameter.RefKind == RefKind.Ref ? $"ref {local}" : local);
        }
        var list = string.Join(", ", passed);
        var call = IsConstructor ? $"new {owner}({list})" : $"{(HasSelf ? "self" : owner)}.{Escape(Method.Name)}({list})";
        yield return Returns ? $"lua.Push({call});" : $"{call};";
        foreach (var result in results) yield return $"lua.Push({result});";
        yield return $"return {Results};";
    }

    /// <summary>Returns the C# statement that reads the object that a method is called on.</summary>
    public static string Self(INamedTypeSymbol type) =>
        type.IsValueType ? $"ref var self = ref lua.SelfStruct<{TypeText(type)}>();" : $"var self = lua.Self<{TypeText(type)}>();";

    /// <summary>
    /// Returns the C# expression that reads an argument. Nil is accepted for types that are declared as nullable, and for all engine
    /// objects, since they may be destroyed at any time.
    /// </summary>
    public static string Read(ITypeSymbol type, int place, bool allowsNull = false)
    {
        var mayBeNil = type.IsReferenceType
            && (allowsNull || type.NullableAnnotation == NullableAnnotation.Annotated || Marks.Bases(type).Any(parent => parent.ToDisplayString() == "Trelm.Engine.EngineObject"));
        return $"lua.{(mayBeNil ? "GetOrNil" : "Get")}<{TypeText(type)}>({place})";
    }

    public static string TypeText(ITypeSymbol type) =>
        type.WithNullableAnnotation(NullableAnnotation.None).ToDisplayString(SymbolDisplayFormat.FullyQualifiedFormat);

    public static string Escape(string name) => SyntaxFacts.GetKeywordKind(name) == SyntaxKind.None ? name : "@" + name;

    static string Read(IParameterSymbol parameter, int place)
    {
        if (parameter.IsParams) return $"lua.Rest<{TypeText(((IArrayTypeSymbol)parameter.Type).ElementType)}>({place})";
        var read = Read(parameter.Type, place);
        return parameter.IsOptional ? $"lua.IsNil({place}) ? {Default(parameter)} : {read}" : read;
    }

    static string Default(IParameterSymbol parameter)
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

    IEnumerable<string?> Kinds()
    {
        if (HasSelf) yield return ScriptKind.Of(Target);
        foreach (var argument in arguments) yield return ScriptKind.Of(argument.Type);
    }
}
