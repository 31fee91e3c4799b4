namespace Trelm.Engine.Tests;

/// <summary>The fonts of the sample, loaded once for all tests.</summary>
static class SampleFonts
{
    /// <summary>Path of the folder with the sources of the sample.</summary>
    public static string Sample { get; } = FindSample();

    /// <summary>The regular font for Latin text. The other fonts are loaded as well, so that it can use their characters.</summary>
    public static Font Sans { get; } = Load();

    static string FindSample()
    {
        var root = AppContext.BaseDirectory;
        while (!Directory.Exists(Path.Combine(root, "sample", "fonts"))) root = Path.GetDirectoryName(root)!;
        return Path.Combine(root, "sample");
    }

    static Font Load()
    {
        var fonts = Directory.GetFiles(Path.Combine(Sample, "fonts"), "*.?tf").Order(StringComparer.Ordinal)
            .Select(path => Font.Load(Path.GetFileNameWithoutExtension(path), File.ReadAllBytes(path))!).ToList();
        return fonts.Single(font => font.Name == "NotoSans-Regular");
    }
}
