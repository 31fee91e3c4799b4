namespace Trelm.Engine;

/// <summary>All importers of the engine and the game.</summary>
public static class Importers
{
    static readonly Dictionary<string, IImporter> byKind = [], byExtension = [];

    static Importers()
    {
        foreach (var type in TypeNames.Implementing(typeof(IImporter)))
        {
            var importer = (IImporter)Activator.CreateInstance(type, nonPublic: true)!;
            if (!byKind.TryAdd(importer.Kind, importer))
                throw new InvalidOperationException($"{type.Name} and {byKind[importer.Kind].GetType().Name} both import the kind '{importer.Kind}'.");
            foreach (var extension in importer.Extensions) byExtension.Add(extension, importer);
        }
    }

    public static IEnumerable<IImporter> All => byKind.Values;

    /// <summary>The kind of a file by its ending; files of no known kind are handed on as they are.</summary>
    public static string KindOf(string path) =>
        byExtension.TryGetValue(Path.GetExtension(path).ToLowerInvariant(), out var importer) ? importer.Kind : TextImporter.KindName;

    /// <summary>Decodes a file as a check, and gives the paths of the assets that it names.</summary>
    public static IReadOnlyList<string> ReferencesOf(AssetEntry entry, byte[] bytes)
    {
        var file = new AssetFile(entry, bytes);
        OfKind(entry.Kind).Read(file);
        return file.References;
    }

    internal static IImporter OfKind(string kind) =>
        byKind.TryGetValue(kind, out var importer) ? importer : throw new InvalidDataException($"nothing here reads the kind '{kind}'");
}
