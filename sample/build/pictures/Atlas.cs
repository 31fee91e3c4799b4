using System.Text;
using System.Text.Json;
using SkiaSharp;
using Trelm.UI;

namespace Trelm.Sample.Build;

/// <summary>
/// Packs the pictures in a folder "name.atlas" into a single texture "name.png". It also makes the material "name.mat", and "name.prefab",
/// which contains the position of each picture. The option {"border": 12} or {"border": [left, top, right, bottom]} of a picture sets the
/// width of its edges, which are not stretched with the rest.
/// </summary>
sealed class Atlas
{
    const string FolderEnding = ".atlas";

    /// <summary>
    /// Pixels around each picture that repeat the colours of its edge. Without them, the colours of the next picture would show at the edge
    /// when a picture is drawn larger.
    /// </summary>
    const int Margin = 1;

    /// <summary>The pictures that are packed into the texture. All of them are from the same folder.</summary>
    readonly List<SourceFile> pictures;

    /// <summary>The texture as a PNG file, and the position of each picture in it.</summary>
    readonly Lazy<(byte[] Picture, List<AtlasEntry> Sprites)> packed;

    Atlas(List<SourceFile> pictures)
    {
        this.pictures = pictures;
        packed = new(Pack);
    }

    /// <summary>Returns the given assets, but with one atlas in place of all pictures in an atlas folder.</summary>
    public static IEnumerable<SourceFile> PackPictures(IEnumerable<SourceFile> files) =>
        files.GroupBy(file => file.Folder.EndsWith(FolderEnding, StringComparison.Ordinal) ? file.Folder : "")
            .SelectMany(group => group.Key == "" ? group : new Atlas([.. group]).Assets(group.Key[..^FolderEnding.Length]));

    /// <summary>Returns the texture, the material and the template of the atlas.</summary>
    IEnumerable<SourceFile> Assets(string path)
    {
        var folder = Path.GetDirectoryName(pictures[0].Origin)!;
        var stamp = string.Join(' ', pictures.Select(picture => picture.Stamp));
        yield return new(path + ".png", folder, stamp, () => packed.Value.Picture);
        yield return new(path + ".mat", folder, stamp, () => Encoding.UTF8.GetBytes($$"""
            { "shader": "Unlit/Transparent Colored", "_MainTex": "./{{Path.GetFileName(path)}}.png" }
            """));
        yield return new(path + ".prefab", folder, stamp, () => Encoding.UTF8.GetBytes($$"""
            { "PictureAtlas": { "atlasMaterial": "./{{Path.GetFileName(path)}}.mat", "entries": {{Json.Write(packed.Value.Sprites)}} } }
            """));
    }

    /// <summary>Places the pictures in rows, the highest pictures first, and draws them into the texture.</summary>
    (byte[], List<AtlasEntry>) Pack()
    {
        var images = pictures.Select(static picture => (Source: picture, Image: Decode(picture)))
            .OrderByDescending(picture => picture.Image.Height).ThenBy(picture => picture.Source.Path, StringComparer.Ordinal).ToArray();
        // The texture has to be wide enough for the widest picture.
        var width = images.Max(picture => picture.Image.Width) + 2 * Margin;
        var neededArea = images.Sum(picture => (picture.Image.Width + 2 * Margin) * (picture.Image.Height + 2 * Margin));
        // Make the texture about as wide as it is high.
        while (width * width < neededArea) width += 64;

        var sprites = new List<AtlasEntry>();
        int x = 0, y = 0, rowHeight = 0;
        foreach (var (source, image) in images)
        {
            var isRowFull = x + image.Width + 2 * Margin > width;
            if (isRowFull)
            {
                x = 0;
                y += rowHeight + 2 * Margin;
                rowHeight = 0;
            }
            var (left, top, right, bottom) = Border(source);
            var sprite = new AtlasEntry
            {
                name = source.Name,
                x = x + Margin,
                y = y + Margin,
                width = image.Width,
                height = image.Height,
                borderLeft = left,
                borderTop = top,
                borderRight = right,
                borderBottom = bottom,
            };
            sprites.Add(sprite);
            x += image.Width + 2 * Margin;
            rowHeight = Math.Max(rowHeight, image.Height);
        }

        using var sheet = new SKBitmap(width, y + rowHeight + 2 * Margin, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        for (var i = 0; i < images.Length; i++) Draw(images[i].Image, sheet, sprites[i].x, sprites[i].y);
        return (PngFile.Write(sheet), sprites);
    }

    static SKBitmap Decode(SourceFile picture) =>
        SKBitmap.Decode(new MemoryStream(picture.Read()))
            ?? throw new InvalidDataException($"{picture.Origin}: this is not a valid picture");

    /// <summary>Copies a picture to the texture, with a margin that repeats the colours of its edge.</summary>
    static void Draw(SKBitmap image, SKBitmap sheet, int x, int y)
    {
        for (var row = -Margin; row < image.Height + Margin; row++)
            for (var column = -Margin; column < image.Width + Margin; column++)
            {
                var nearest = image.GetPixel(Math.Clamp(column, 0, image.Width - 1), Math.Clamp(row, 0, image.Height - 1));
                sheet.SetPixel(x + column, y + row, nearest);
            }
    }

    /// <summary>Returns the widths of the edges that are not stretched, which are 0 if the picture has no such option.</summary>
    static (int Left, int Top, int Right, int Bottom) Border(SourceFile picture)
    {
        if (SourceFile.ReadOptions(picture.Origin) is not { } options || !options.TryGetProperty("border", out var border)) return default;
        if (border.ValueKind == JsonValueKind.Number) return (border.GetInt32(), border.GetInt32(), border.GetInt32(), border.GetInt32());
        return (border[0].GetInt32(), border[1].GetInt32(), border[2].GetInt32(), border[3].GetInt32());
    }
}
