using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Trelm.Engine.Tests;

/// <summary>
/// The folders of the engine and of the client are ordered, and each uses only folders before it. So a reader of one folder need not know
/// those after it.
/// </summary>
public class FolderOrderTests
{
    /// <summary>
    /// The folders of the engine. Each uses only those before it. The last one, ".", stands for files that are in no folder.
    /// </summary>
    static readonly string[] engine =
        ["maths", "platform", "time", "objects", "content", "drawing", "animation", "physics", "input", "gui", "sound", "scripting", "."];

    /// <summary>The folders of the client. Each uses only those before it, and all of them use the engine.</summary>
    static readonly string[] client =
    [
        "foundation", "ui/toolkit", "content", "scripts", "net", "ui/widgets", "map", "battle", "ui/overlays", "ui/audio", "ui/camera",
        "shell", "tools", ".",
    ];

    [Fact]
    public void Each_folder_uses_only_the_folders_before_it()
    {
        var engineRoot = Root("engine");
        var clientRoot = Root("client");
        var compilation = Compile(engineRoot, clientRoot);
        Assert.Empty(WrongUses(compilation, engineRoot, engine));
        Assert.Empty(WrongUses(compilation, clientRoot, client));
    }

    [Fact]
    public void Folders_that_the_readme_pages_mention_exist()
    {
        var root = Root("");
        // The pages write the name of a folder as `name/`.
        string[] missing =
        [
            .. from page in Directory.GetFiles(root, "README.md", SearchOption.AllDirectories).Append($"{root}../README.md")
            from Match name in Regex.Matches(File.ReadAllText(page), @"(?<=`)[\w./]+(?=/`)")
            where !Directory.Exists(Path.Combine(Path.GetDirectoryName(page)!, name.Value))
            select $"{Path.GetRelativePath(root, page)}: {name.Value}/",
        ];
        Assert.Empty(missing);
    }

    /// <summary>Returns the full path of a project folder, with a slash at the end.</summary>
    static string Root(string project, [CallerFilePath] string thisFile = "") =>
        Path.GetFullPath($"{Path.GetDirectoryName(thisFile)}/../../src/{project}/");

    /// <summary>Parses all source files below these folders, so that names in the code can be traced to the types that they mean.</summary>
    static CSharpCompilation Compile(params string[] roots)
    {
        const string usings = """
            global using System; global using System.Collections.Generic; global using System.IO; global using System.Linq;
            global using System.Numerics; global using System.Threading; global using Trelm.Engine; global using Plane = Trelm.Engine.Plane;
            """;
        var sourceFiles = roots.SelectMany(root => Directory.GetFiles(root, "*.cs", SearchOption.AllDirectories)
            .Where(file => !file[root.Length..].StartsWith("obj/") && !file[root.Length..].StartsWith("bin/")));
        var syntaxTrees = sourceFiles.AsParallel().Select(file => CSharpSyntaxTree.ParseText(File.ReadAllText(file), path: file));
        var systemLibraries = ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator)
            .Where(file => Path.GetFileName(file).StartsWith("System."))
            .Select(file => MetadataReference.CreateFromFile(file));
        return CSharpCompilation.Create("order", [CSharpSyntaxTree.ParseText(usings), .. syntaxTrees], systemLibraries);
    }

    /// <summary>Returns "file uses Type" for each type that a file uses although it is declared in a later folder.</summary>
    static string[] WrongUses(CSharpCompilation compilation, string root, string[] order) =>
    [
        .. compilation.SyntaxTrees.Where(tree => tree.FilePath.StartsWith(root)).AsParallel().SelectMany(tree =>
        {
            var model = compilation.GetSemanticModel(tree);
            var folderIndex = FolderIndex(tree.FilePath, root, order);
            return tree.GetRoot().DescendantNodes().OfType<SimpleNameSyntax>()
                .Select(name => model.GetSymbolInfo(name).Symbol)
                .Select(symbol => symbol as INamedTypeSymbol ?? symbol?.ContainingType)
                .Where(type => type is not null && IsDeclaredAfter(type, folderIndex, root, order))
                .Select(type => $"{tree.FilePath[root.Length..]} uses {type!.Name}")
                .Distinct();
        }).Order(StringComparer.Ordinal),
    ];

    /// <summary>
    /// Returns true when all parts of a type are declared in folders after this one. Types of other projects are ignored.
    /// </summary>
    static bool IsDeclaredAfter(INamedTypeSymbol type, int folderIndex, string root, string[] order)
    {
        var declarations = type.DeclaringSyntaxReferences;
        if (declarations.Length == 0 || !declarations[0].SyntaxTree.FilePath.StartsWith(root)) return false;
        return declarations.Min(part => FolderIndex(part.SyntaxTree.FilePath, root, order)) > folderIndex;
    }

    /// <summary>
    /// Returns the index of a file's folder in a list of folders. Files in none of the other folders belong to the last one, ".".
    /// </summary>
    /// <param name="order">The list <see cref="engine"/> or <see cref="client"/>.</param>
    static int FolderIndex(string file, string root, string[] order) =>
        Array.FindIndex(order, folder => folder == "." || file.AsSpan(root.Length).StartsWith(folder + "/"));
}
