using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Trelm.Bindings;

/// <summary>One way to call a method or constructor from a script: an overload with its arguments by place.</summary>
sealed class Form
{
    readonly string owner;
    readonly bool isExtension;
    readonly List<IParameterSymbol> arguments;

    /// <param name="method">What is called.</param>
    /// <param name="target">The class through which scripts reach it.</param>
    /// <param name="isExtension">Whether a static method stands as a member of the class that it extends.</param>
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

    /// <summary>The first argument is the object itself.</summary>
    public bool HasSelf { get; }

    /// <summary>Scripts call it with a colon.</summary>
    public bool IsMember => HasSelf || isExtension;

    public int Results => (Returns ? 1 : 0) + Method.Parameters.Count(parameter => parameter.RefKind is RefKind.Out or RefKind.Ref);

    /// <summary>As scripts write it.</summary>
    public string Path => $"{Marks.PathOf(Target)}.{(IsConstructor ? "New" : Marks.NameOf(Method))}";

    /// <summary>As it stands in errors: "Unit.Hit(self, damage)".</summary>
    public string Signature =>
        $"{Path}({string.Join(", ", (HasSelf ? new[] { "self" } : []).Concat(arguments.Select(argument => argument.Name)))})";

    public IEnumerable<int> Ranks => arguments.Select(argument => ScriptKind.Rank(argument.Type));

    bool IsConstructor => Method.MethodKind == MethodKind.Constructor;
    bool Returns => IsConstructor || !Method.ReturnsVoid;
    int Shift => HasSelf ? 1 : 0;
    int Most => HasRest ? int.MaxValue : arguments.Count + Shift;
    int Least => arguments.Count(argument => !argument.IsOptional && !argument.IsParams) + Shift;
    bool HasRest => arguments.Count > 0 && arguments[arguments.Count - 1].IsParams;

    /// <summary>Whether some arguments would fit both.</summary>
    public bool IsLike(Form other)
    {
        if (Most < other.Least || other.Most < Least) return false;
        var (mine, others) = (Kinds().ToList(), other.Kinds().ToList());
        var shared = System.Math.Max(Least, other.Least);
        return mine.Take(shared).SequenceEqual(others.Take(shared));
    }

    /// <summary>True for arguments that are meant for this form.</summary>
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

    /// <summary>Reads the arguments, calls, pushes the results.</summary>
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

    public static string Self(INamedTypeSymbol type) =>
        type.IsValueType ? $"ref var self = ref lua.SelfStruct<{TypeText(type)}>();" : $"var self = lua.Self<{TypeText(type)}>();";

    /// <summary>Reads a value that the code declares nullable as such; engine objects may always be nil, as they may be destroyed.</summary>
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
