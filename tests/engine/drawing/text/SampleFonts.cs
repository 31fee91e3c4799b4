namespace Trelm.Engine.Tests;

/// <summary>The fonts that the sample ships, loaded once for all tests.</summary>
static class SampleFonts
{
    public static Font Sans { get; } = Load();

    static Font Load()
    {
        var root = AppContext.BaseDirectory;
        while (!Directory.Exists(Path.Combine(root, "sample", "fonts"))) root = Path.GetDirectoryName(root)!;
        var fonts = Directory.GetFiles(Path.Combine(root, "sample", "fonts"), "*.?tf").Order(StringComparer.Ordinal)
            .Select(path => Font.Load(Path.GetFileNameWithoutExtension(path), File.ReadAllBytes(path))!).ToList();
        return fonts.Single(font => font.Name == "NotoSans-Regular");
    }
}
