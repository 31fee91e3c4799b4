using System.Text;
using System.Text.Json;
using SkiaSharp;
using Trelm.UI;

namespace Trelm.Sample.Build;

/// <summary>
/// Packs the pictures of a folder "name.atlas" into one texture, "name.png". Beside it come its material "name.mat" and "name.prefab",
/// which tells where each picture lies. The option {"border": 12} or {"border": [left, top, right, bottom]} of a picture keeps its edges
/// from being stretched.
/// </summary>
sealed class Atlas
{
    const string FolderEnding = ".atlas";

    /// <summary>
    /// Pixels around each picture that repeat the colours of its edge. Without them, the next picture would show at the edge of one that is
    /// drawn larger.
    /// </summary>
    const int Margin = 1;

    readonly List<SourceFile> pictures;
    readonly Lazy<(byte[] Picture, List<AtlasEntry> Sprites)> packed;

    Atlas(List<SourceFile> pictures)
    {
        this.pictures = pictures;
        packed = new(Pack);
    }

    /// <summary>Replaces the pictures in atlas folders by the atlases that are made from them.</summary>
    public static IEnumerable<SourceFile> Gather(IEnumerable<SourceFile> files) =>
        files.GroupBy(file => file.Folder.EndsWith(FolderEnding, StringComparison.Ordinal) ? file.Folder : "")
            .SelectMany(group => group.Key == "" ? group : new Atlas([.. group]).Assets(group.Key[..^FolderEnding.Length]));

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

    /// <summary>Packs the pictures in rows, the highest ones first.</summary>
    (byte[], List<AtlasEntry>) Pack()
    {
        var images = pictures.Select(static picture => (Source: picture, Image: Decode(picture)))
            .OrderByDescending(picture => picture.Image.Height).ThenBy(picture => picture.Source.Path, StringComparer.Ordinal).ToArray();
        var width = images.Max(picture => picture.Image.Width) + 2 * Margin;
        var neededArea = images.Sum(picture => (picture.Image.Width + 2 * Margin) * (picture.Image.Height + 2 * Margin));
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
            sprites.Add(new()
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
            });
            x += image.Width + 2 * Margin;
            rowHeight = Math.Max(rowHeight, image.Height);
        }

        using var sheet = new SKBitmap(width, y + rowHeight + 2 * Margin, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        for (var i = 0; i < images.Length; i++) Draw(images[i].Image, sheet, sprites[i].x, sprites[i].y);
        return (PngFile.Write(sheet), sprites);
    }

    static SKBitmap Decode(SourceFile picture) =>
        SKBitmap.Decode(new MemoryStream(picture.Read())) ?? throw new InvalidDataException($"{picture.Origin}: it is no picture");

    /// <summary>Copies a picture with its margin to the atlas.</summary>
    static void Draw(SKBitmap image, SKBitmap sheet, int x, int y)
    {
        for (var row = -Margin; row < image.Height + Margin; row++)
            for (var column = -Margin; column < image.Width + Margin; column++)
            {
                var nearest = image.GetPixel(Math.Clamp(column, 0, image.Width - 1), Math.Clamp(row, 0, image.Height - 1));
                sheet.SetPixel(x + column, y + row, nearest);
            }
    }

    static (int Left, int Top, int Right, int Bottom) Border(SourceFile picture)
    {
        if (SourceFile.Options(picture.Origin) is not { } options || !options.TryGetProperty("border", out var border)) return default;
        if (border.ValueKind == JsonValueKind.Number) return (border.GetInt32(), border.GetInt32(), border.GetInt32(), border.GetInt32());
        return (border[0].GetInt32(), border[1].GetInt32(), border[2].GetInt32(), border[3].GetInt32());
    }
}
