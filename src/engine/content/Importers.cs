namespace Trelm.Engine;

/// <summary>Finds the importer for each kind of file. The engine and the game both contain importers.</summary>
public static class Importers
{
    static readonly Dictionary<string, IImporter> byKind = [], byExtension = [];

    /// <summary>Creates one importer of each class that implements <see cref="IImporter"/>.</summary>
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

    /// <summary>
    /// Returns the kind of a file by its extension. Files with an unknown extension count as text, which is not interpreted.
    /// </summary>
    public static string KindOf(string path) =>
        byExtension.TryGetValue(Path.GetExtension(path).ToLowerInvariant(), out var importer) ? importer.Kind : TextImporter.KindName;

    /// <summary>Decodes a file, and returns the paths of the assets that it refers to. Throws if the file is damaged.</summary>
    public static IReadOnlyList<string> ReferencesOf(AssetEntry entry, byte[] bytes)
    {
        var file = new AssetFile(entry, bytes);
        OfKind(entry.Kind).Read(file);
        return file.References;
    }

    /// <summary>Returns the importer for a kind of file.</summary>
    internal static IImporter OfKind(string kind) => byKind.TryGetValue(kind, out var importer)
        ? importer
        : throw new InvalidDataException($"no importer reads files of the kind '{kind}'");
}
