namespace Trelm.Engine.Tests;

/// <summary>The fonts of the content that comes with the client, in the folder "sample". They are loaded once for all tests.</summary>
static class SampleFonts
{
    /// <summary>Full path of the folder "sample".</summary>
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
