using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Trelm.Bindings;

namespace Trelm.Engine.Tests;

public class MarkMistakeTests
{
    [Theory]
    [InlineData("class A { [Exposed] void F() { } }",
        "'A.F()' can't be exposed to scripts because it is private: make it public or internal")]
    [InlineData("[Exposed] class A { public T F<T>() => default!; }",
        "'A.F<T>()' can't be exposed to scripts because it is generic: mark it [NotExposed]")]
    [InlineData("[Exposed] class A { public void F(Span<int> a) { } }", "no value for the type 'System.Span<int>'")]
    [InlineData("[Exposed] class A { public int this[int i] => i; }", "because it is an indexer")]
    // Lua has only one type for texts and bytes.
    [InlineData("[Exposed] class A { public void F(string a) { } public void F(byte[] a) { } }",
        "Scripts can't tell 'A.F(byte[])' from 'A.F(string)'")]
    // An int also accepts numbers with a fraction.
    [InlineData("[Exposed] class A { public void F(int a) { } public void F(float a) { } }", "Scripts can't tell")]
    // The call F(1) could mean both methods.
    [InlineData("[Exposed] class A { public void F(int a, bool b = true) { } public void F(int a, int b = 1) { } }",
        "Scripts can't tell")]
    // In Lua, the call a:F() passes the object as the first argument, like the call A.F(a).
    [InlineData("[Exposed] class A { public static void F(A a) { } public void F() { } }", "Scripts can't tell")]
    [InlineData("[Exposed] class A { } [ScriptName(\"A\"), Exposed] class B { }", "'B' has the script name of 'A'")]
    // This use is correct.
    [InlineData("[Exposed] class A { public void F(int a) { } public void F(string a) { } [NotExposed] public T G<T>() => default!; }",
        null)]
    public void Wrong_use_of_Exposed_is_a_build_error_that_says_what_to_do(string code, string? expected)
    {
        var references = AppDomain.CurrentDomain.GetAssemblies().Where(assembly => !assembly.IsDynamic && assembly.Location != "")
            .Select(assembly => MetadataReference.CreateFromFile(assembly.Location));
        var options = new CSharpCompilationOptions(OutputKind.DynamicallyLinkedLibrary, allowUnsafe: true);
        var syntaxTree = CSharpSyntaxTree.ParseText("using System; using Trelm.Engine; " + code);
        var compilation = CSharpCompilation.Create("marks", [syntaxTree], references, options);

        CSharpGeneratorDriver.Create(new BindingsGenerator())
            .RunGeneratorsAndUpdateCompilation(compilation, out var generated, out var problems);

        if (expected is null)
        {
            var errors = generated.GetDiagnostics().Where(problem => problem.Severity == DiagnosticSeverity.Error);
            Assert.Empty(problems.Concat(errors));
        }
        else
        {
            Assert.Contains(expected, Assert.Single(problems).GetMessage());
        }
    }
}
