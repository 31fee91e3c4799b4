using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Trelm.Engine.Tests;

/// <summary>Each folder uses only those before it, so that nobody has to know what stands above.</summary>
public class FolderOrderTests
{
    static readonly string[] engine =
        ["maths", "platform", "time", "objects", "content", "drawing", "animation", "physics", "input", "gui", "sound", "scripting", "."];

    static readonly string[] client =
        ["foundation", "ui/toolkit", "content", "scripts", "net", "ui/widgets", "map", "battle", "ui/overlays", "ui/audio", "ui/camera", "shell", "tools", "."];

    [Fact]
    public void Each_folder_uses_only_those_before_it()
    {
        string engineRoot = Root("engine"), clientRoot = Root("client");
        var compilation = Compile(engineRoot, clientRoot);
        Assert.Empty(PointingUp(compilation, engineRoot, engine));
        Assert.Empty(PointingUp(compilation, clientRoot, client));
    }

    [Fact]
    public void Pages_name_folders_that_are_there()
    {
        var root = Root("");
        string[] missing =
        [
            .. from page in Directory.GetFiles(root, "README.md", SearchOption.AllDirectories).Append($"{root}../README.md")
            from Match name in Regex.Matches(File.ReadAllText(page), @"(?<=`)[\w./]+(?=/`)")
            where !Directory.Exists(Path.Combine(Path.GetDirectoryName(page)!, name.Value))
            select $"{Path.GetRelativePath(root, page)}: {name.Value}/",
        ];
        Assert.Empty(missing);
    }

    static string Root(string project, [CallerFilePath] string here = "") => Path.GetFullPath($"{Path.GetDirectoryName(here)}/../../src/{project}/");

    static CSharpCompilation Compile(params string[] roots)
    {
        const string usings = "global using System; global using System.Collections.Generic; global using System.IO; global using System.Linq; global using System.Numerics;"
            + "global using System.Threading; global using Trelm.Engine; global using Plane = Trelm.Engine.Plane;";
        var files = roots.SelectMany(root => Directory.GetFiles(root, "*.cs", SearchOption.AllDirectories).Where(file => !file[root.Length..].StartsWith("obj/") && !file[root.Length..].StartsWith("bin/")));
        return CSharpCompilation.Create("order",
            [CSharpSyntaxTree.ParseText(usings), .. files.AsParallel().Select(file => CSharpSyntaxTree.ParseText(File.ReadAllText(file), path: file))],
            ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator)
                .Where(file => Path.GetFileName(file).StartsWith("System.")).Select(file => MetadataReference.CreateFromFile(file)));
    }

    /// <summary>"file uses Type of folder", for each type that stands in a later folder.</summary>
    static string[] PointingUp(CSharpCompilation compilation, string root, string[] order) =>
    [
        .. compilation.SyntaxTrees.Where(tree => tree.FilePath.StartsWith(root)).AsParallel().SelectMany(tree =>
        {
            var model = compilation.GetSemanticModel(tree);
            var rank = Rank(tree.FilePath, root, order);
            return tree.GetRoot().DescendantNodes().OfType<SimpleNameSyntax>()
                .Select(name => model.GetSymbolInfo(name).Symbol)
                .Select(symbol => symbol as INamedTypeSymbol ?? symbol?.ContainingType)
                .Where(type => type is not null && type.DeclaringSyntaxReferences is [var first, ..] && first.SyntaxTree.FilePath.StartsWith(root)
                    && type.DeclaringSyntaxReferences.Min(part => Rank(part.SyntaxTree.FilePath, root, order)) > rank)
                .Select(type => $"{tree.FilePath[root.Length..]} uses {type!.Name}").Distinct();
        }).Order(StringComparer.Ordinal),
    ];

    static int Rank(string file, string root, string[] order) => Array.FindIndex(order, folder => folder == "." || file.AsSpan(root.Length).StartsWith(folder + "/"));
}
