namespace Trelm.Engine;

/// <summary>Finds the importer for each kind of file, among those of the engine and the game.</summary>
public static class Importers
{
    static readonly Dictionary<string, IImporter> byKind = [], byExtension = [];

    static Importers()
    {
        foreach (var type in TypeNames.Implementing(typeof(IImporter)))
        {
            var importer = (IImporter)Activator.CreateInstance(type, nonPublic: true)!;
            if (!byKind.TryAdd(importer.Kind, importer))
            {
                var other = byKind[importer.Kind].GetType();
                throw new InvalidOperationException($"{type.Name} and {other.Name} both import the kind '{importer.Kind}'.");
            }
            foreach (var extension in importer.Extensions) byExtension.Add(extension, importer);
        }
    }

    public static IEnumerable<IImporter> All => byKind.Values;

    /// <summary>Returns the kind of a file by its extension. Files without a known extension are text, which is not changed.</summary>
    public static string KindOf(string path) =>
        byExtension.TryGetValue(Path.GetExtension(path).ToLowerInvariant(), out var importer) ? importer.Kind : TextImporter.KindName;

    /// <summary>Decodes a file to check it, and returns the paths of the assets that it mentions.</summary>
    public static IReadOnlyList<string> ReferencesOf(AssetEntry entry, byte[] bytes)
    {
        var file = new AssetFile(entry, bytes);
        OfKind(entry.Kind).Read(file);
        return file.References;
    }

    internal static IImporter OfKind(string kind) =>
        byKind.TryGetValue(kind, out var importer) ? importer : throw new InvalidDataException($"nothing here reads the kind '{kind}'");
}
