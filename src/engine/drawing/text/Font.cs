using HarfBuzzSharp;
using SkiaSharp;

namespace Trelm.Engine;

/// <summary>A font file. Characters that it lacks come from whichever loaded font has them, bold text from the bold font of its family.</summary>
public sealed class Font : EngineObject
{
    const int BoldWeight = 600;

    static readonly List<Font?> numbered = [];

    readonly SKData file;
    readonly SKTypeface typeface;
    readonly Face face;
    readonly WordShaper words;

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

    /// <summary>Fonts came or went: texts have to be laid out again.</summary>
    public static event Action? Changed;

    public bool IsBold => typeface.FontWeight >= BoldWeight;

    internal int Number { get; }
    internal int UnitsPerEm { get; }
    internal HarfBuzzSharp.Font Shaping { get; }

    /// <summary>What texts in the world are drawn with; changing it changes them all.</summary>
    public Material Material => field ??= new(Shader.Find("Unlit/Transparent Colored")) { Name = Name, MainTexture = GlyphAtlas.Shared.Texture };

    /// <summary>The first font waits until all of the system's have been looked through: called early, this happens beside other things.</summary>
    public static void Prepare() => Task.Run(static () => SKFontManager.Default);

    /// <summary>Reads a TrueType or OpenType file; null, and one log entry with the name, where it is damaged.</summary>
    public static Font? Load(string name, ReadOnlySpan<byte> file)
    {
        var font = Read(name, file);
        if (font == null) Log.Error($"The font '{name}' cannot be read: it is damaged or of an unknown kind.");
        return font;
    }

    internal static Font? Read(string name, ReadOnlySpan<byte> file)
    {
        var data = SKData.CreateCopy(file);
        if (SKTypeface.FromData(data) is not { } typeface)
        {
            data.Dispose();
            return null;
        }
        var font = new Font(name, data, typeface);
        ForgetWords();
        return font;
    }

    /// <summary>Draws the glyphs of a text ahead, so that showing it later costs nothing.</summary>
    public void Warm(ReadOnlySpan<char> text, int pixels)
    {
        var layout = new TextLayout();
        layout.Read(this, text);
        layout.Arrange(pixels);
        layout.Place(0f);
        foreach (ref readonly var glyph in layout.Glyphs) GlyphAtlas.Shared.Find(glyph.Id, pixels);
    }

    /// <summary>The glyph of one character, from this font or another.</summary>
    public GlyphId Find(char character) => Shape([character], false, false).Glyphs[0].Id;

    internal static Font? Of(GlyphId glyph) => numbered[glyph.Font];

    internal ShapedWord Shape(ReadOnlySpan<char> word, bool bold, bool rightToLeft) => words.Shape(word, bold, rightToLeft);

    internal bool Has(int character) => Shaping.TryGetNominalGlyph(character, out _);

    /// <summary>The font that shows a character beside this one: itself if it can, else one of the wanted weight, else any.</summary>
    internal Font For(int character, bool bold)
    {
        Font? other = null;
        // a bold font has no lighter letters
        bold |= IsBold;
        if (bold == IsBold && Has(character)) return this;
        foreach (var font in numbered)
        {
            if (font is null || !font.Has(character)) continue;
            if (font.IsBold == bold && font.typeface.FamilyName == typeface.FamilyName) return font;
            if (other is null || font.IsBold == bold && other.IsBold != bold) other = font;
        }
        return Has(character) && other?.IsBold != bold ? this : other ?? this;
    }

    internal SKFont Sized(float pixels, bool bolder) => new(typeface, pixels)
    {
        Edging = SKFontEdging.Antialias,
        Hinting = SKFontHinting.Slight,
        Embolden = bolder,
    };

    protected override void OnRelease()
    {
        numbered[Number] = null;
        ForgetWords();
        Shaping.Dispose();
        face.Dispose();
        typeface.Dispose();
        file.Dispose();
    }

    static void ForgetWords()
    {
        foreach (var font in numbered) font?.words.Clear();
        Changed?.Invoke();
    }
}
