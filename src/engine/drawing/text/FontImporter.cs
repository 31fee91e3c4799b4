namespace Trelm.Engine;

/// <summary>
/// Reads font files. The import options of a font can name companions: fonts that are loaded together with it, for its bold text and for
/// other scripts.
/// </summary>
sealed class FontImporter : IImporter
{
    /// <summary>The import options of a font file.</summary>
    sealed class FontOptions
    {
        /// <summary>Paths of the fonts to load together with this font.</summary>
        public string[] Companions = [];
    }

    public string Kind => "font";
    public IReadOnlyList<string> Extensions => [".ttf", ".otf"];

    /// <summary>Lists the companions of the font, and returns the function that loads all of them on the main thread.</summary>
    public Func<EngineObject> Read(AssetFile file)
    {
        string[] companions = [.. file.Options<FontOptions>().Companions.Select(PathOf)];
        file.References.AddRange(companions);
        return () =>
        {
            foreach (var path in companions)
                if (Bundle.Find<Font>(path) == null) Log.Error($"The font '{file.Path}' has the companion '{path}', which does not exist.");
            return Font.Read(file.Name, file.Bytes) ?? throw new InvalidDataException("it is not a valid TrueType or OpenType font");
        };

        string PathOf(string path) =>
            file.AssetPath(path) ?? throw new InvalidDataException($"the companion '{path}' is not a valid asset path");
    }
}
