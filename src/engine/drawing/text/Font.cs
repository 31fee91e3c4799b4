using HarfBuzzSharp;
using SkiaSharp;

namespace Trelm.Engine;

/// <summary>
/// A font that was loaded from a file. Characters that the font lacks are drawn with any other loaded font that has them, and bold text
/// with the bold font of the same family.
/// </summary>
public sealed class Font : EngineObject
{
    /// <summary>Lowest weight of a font that counts as bold.</summary>
    const int BoldWeight = 600;

    /// <summary>
    /// All fonts by their <see cref="Number"/>. A released font leaves null behind, so that the numbers of the others stay the same.
    /// </summary>
    static readonly List<Font?> numbered = [];

    readonly SKData file;
    readonly SKTypeface typeface;
    readonly Face face;
    readonly WordShaper words;

    /// <summary>Creates a font from its file. Skia draws the glyphs, and HarfBuzz converts text to glyphs.</summary>
    Font(string name, SKData file, SKTypeface typeface)
    {
        Name = name;
        this.file = file;
        this.typeface = typeface;
        using var blob = new Blob(file.Data, (int)file.Size, MemoryMode.ReadOnly);
        face = new(blob, 0);
        Shaping = new(face);
        Shaping.SetFunctionsOpenType();
        Shaping.SetScale(face.UnitsPerEm, face.UnitsPerEm);
        UnitsPerEm = face.UnitsPerEm;
        Number = numbered.Count;
        numbered.Add(this);
        words = new(this);
    }

    /// <summary>
    /// Raised when a font was loaded or released. Texts have to be laid out again then, because they may need other fonts.
    /// </summary>
    public static event Action? Changed;

    public bool IsBold => typeface.FontWeight >= BoldWeight;

    /// <summary>Number that identifies this font in a <see cref="GlyphId"/>.</summary>
    internal int Number { get; }

    /// <summary>The font size in the units in which the font file gives all lengths.</summary>
    internal int UnitsPerEm { get; }

    /// <summary>The font as HarfBuzz needs it to convert text to glyphs.</summary>
    internal HarfBuzzSharp.Font Shaping { get; }

    /// <summary>The material of all texts in the world with this font.</summary>
    public Material Material => field ??= new(Shader.Find("Unlit/Transparent Colored"))
    {
        Name = Name,
        MainTexture = GlyphAtlas.Shared.Texture,
    };

    /// <summary>
    /// Starts to list the system's fonts on another thread. Without this call, loading the first font has to wait for the list.
    /// </summary>
    public static void Prepare() => Task.Run(static () => SKFontManager.Default);

    /// <summary>Reads a TrueType or OpenType file. When the file is damaged, logs an error with the name and returns null.</summary>
    public static Font? Load(string name, ReadOnlySpan<byte> file)
    {
        var font = Read(name, file);
        if (font == null) Log.Error($"The font '{name}' cannot be read: it is not a valid TrueType or OpenType file.");
        return font;
    }

    /// <summary>Reads a TrueType or OpenType file, or returns null when the file is damaged.</summary>
    internal static Font? Read(string name, ReadOnlySpan<byte> file)
    {
        var data = SKData.CreateCopy(file);
        if (SKTypeface.FromData(data) is not { } typeface)
        {
            data.Dispose();
            return null;
        }
        var font = new Font(name, data, typeface);
        // The new font may have characters that other fonts lack, so cached words may be outdated.
        ClearCachedWords();
        return font;
    }

    /// <summary>Draws the glyphs of a text into the atlas in advance, so that no frame is delayed when the text is first shown.</summary>
    public void PreloadGlyphs(ReadOnlySpan<char> text, int pixels)
    {
        var layout = new TextLayout();
        layout.Read(this, text);
        layout.Arrange(pixels);
        layout.Place(boxWidth: 0f);
        foreach (ref readonly var glyph in layout.Glyphs) GlyphAtlas.Shared.Find(glyph.Id, pixels);
    }

    /// <summary>Returns the glyph of one character, from this font or from another one if this font lacks the character.</summary>
    public GlyphId Find(char character) => Shape([character], bold: false, rightToLeft: false).Glyphs[0].Id;

    /// <summary>Returns the font of a glyph, or null when the font was released.</summary>
    internal static Font? Of(GlyphId glyph) => numbered[glyph.Font];

    /// <summary>Returns the glyphs of a word.</summary>
    internal ShapedWord Shape(ReadOnlySpan<char> word, bool bold, bool rightToLeft) => words.Shape(word, bold, rightToLeft);

    /// <summary>Returns true when this font has a glyph for a Unicode character.</summary>
    internal bool Has(int character) => Shaping.TryGetNominalGlyph(character, out _);

    /// <summary>
    /// Returns the font that draws a character in a text with this font. Of all fonts that have the character, those with the wanted weight
    /// are preferred, and of these first this font and then others of its family. If no font has the character, returns this font.
    /// </summary>
    internal Font For(int character, bool bold)
    {
        // Text in a bold font is always bold, because the font has no regular glyphs.
        bold |= IsBold;
        var hasCharacter = Has(character);
        if (hasCharacter && bold == IsBold) return this;

        Font? best = null;
        foreach (var font in numbered)
        {
            if (font is null || !font.Has(character)) continue;
            var hasWeight = font.IsBold == bold;
            if (hasWeight && font.typeface.FamilyName == typeface.FamilyName) return font;
            // Remember the first font, until one with the wanted weight replaces it.
            if (best is null || hasWeight && best.IsBold != bold) best = font;
        }
        if (best is null) return this;
        // If no font has the wanted weight, this font is the best choice, as long as it has the character.
        return hasCharacter && best.IsBold != bold ? this : best;
    }

    /// <summary>
    /// Returns the font for drawing glyphs with a size in pixels, optionally with thicker strokes than the font file has.
    /// </summary>
    internal SKFont Sized(float pixels, bool bolder) => new(typeface, pixels)
    {
        Edging = SKFontEdging.Antialias,
        Hinting = SKFontHinting.Slight,
        Embolden = bolder,
    };

    /// <summary>Frees the font file. Texts in this font have to be laid out again, with other fonts.</summary>
    protected override void OnRelease()
    {
        numbered[Number] = null;
        ClearCachedWords();
        Shaping.Dispose();
        face.Dispose();
        typeface.Dispose();
        file.Dispose();
    }

    /// <summary>
    /// Clears the cached words of all fonts. Call this when a font was loaded or released, because some characters may have to be drawn
    /// with another font now.
    /// </summary>
    static void ClearCachedWords()
    {
        foreach (var font in numbered) font?.words.Clear();
        Changed?.Invoke();
    }
}
