namespace Trelm.Benchmarks;

/// <summary>The fonts that the sample ships.</summary>
static class SampleFonts
{
    /// <summary>Loads all fonts of the sample and returns the one for Latin text.</summary>
    public static Font Load()
    {
        var root = AppContext.BaseDirectory;
        while (!Directory.Exists(Path.Combine(root, "sample", "fonts"))) root = Path.GetDirectoryName(root)!;
        var fonts = Directory.GetFiles(Path.Combine(root, "sample", "fonts"), "*.?tf")
            .Select(path => Font.Load(Path.GetFileNameWithoutExtension(path), File.ReadAllBytes(path))!).ToList();
        return fonts.Single(font => font.Name == "NotoSans-Regular");
    }
}
