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
        /// <summary>Paths of the fonts to load together with this font, for bold text and for characters that it lacks.</summary>
        public string[] Companions = [];
    }

    public string Kind => "font";
    public IReadOnlyList<string> Extensions => [".ttf", ".otf"];

    /// <summary>
    /// Returns the function that creates the font on the main thread. It first loads the companions: the fonts that draw bold text and the
    /// characters that this font lacks.
    /// </summary>
    public Func<EngineObject> Read(AssetFile file)
    {
        string[] companions = [.. file.Options<FontOptions>().Companions.Select(PathOf)];
        file.References.AddRange(companions);
        return () =>
        {
            // Bundle.Find loads a companion if necessary. That is enough, because each font can use all loaded fonts for bold text and for
            // characters that it lacks.
            foreach (var path in companions)
                if (Bundle.Find<Font>(path) == null) Log.Error($"The font '{file.Path}' has the companion '{path}', which does not exist.");
            return Font.Read(file.Name, file.Bytes) ?? throw new InvalidDataException("it is not a valid TrueType or OpenType font");
        };

        string PathOf(string path) =>
            file.AssetPath(path) ?? throw new InvalidDataException($"the companion '{path}' is not a valid asset path");
    }
}
