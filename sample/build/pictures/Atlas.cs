using System.Text;
using System.Text.Json;
using SkiaSharp;
using Trelm.UI;

namespace Trelm.Sample.Build;

/// <summary>
/// Packs the pictures of a folder "name.atlas" into one: "name.png" with "name.mat", and "name.prefab" that tells where each lies.
/// {"border": 12} or {"border": [left, top, right, bottom]} in a picture's options keeps its edges from being stretched.
/// </summary>
sealed class Atlas
{
    const string FolderEnding = ".atlas";

    /// <summary>Keeps neighbours from shining through where pictures are scaled.</summary>
    const int Gap = 2;

    readonly List<SourceFile> pictures;
    readonly Lazy<(byte[] Picture, List<UISpriteData> Sprites)> packed;

    Atlas(List<SourceFile> pictures)
    {
        this.pictures = pictures;
        packed = new(Pack);
    }

    /// <summary>Replaces the pictures of each atlas by what they make together.</summary>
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
            { "UIAtlas": { "spriteMaterial": "./{{Path.GetFileName(path)}}.mat", "spriteList": {{Json.Write(packed.Value.Sprites)}} } }
            """));
    }

    /// <summary>In rows, the highest pictures first.</summary>
    (byte[], List<UISpriteData>) Pack()
    {
        var images = pictures.Select(picture => (Source: picture, Image: SKBitmap.Decode(picture.Read()) ?? throw new InvalidDataException($"{picture.Origin}: it is no picture")))
            .OrderByDescending(picture => picture.Image.Height).ThenBy(picture => picture.Source.Path, StringComparer.Ordinal).ToArray();
        var width = images.Max(picture => picture.Image.Width) + Gap;
        while (width * width < images.Sum(picture => (picture.Image.Width + Gap) * (picture.Image.Height + Gap))) width += 64;

        var sprites = new List<UISpriteData>();
        int x = 0, y = 0, rowHeight = 0;
        foreach (var (source, image) in images)
        {
            if (x + image.Width > width) (x, y, rowHeight) = (0, y + rowHeight + Gap, 0);
            var (left, top, right, bottom) = Border(source);
            sprites.Add(new() { name = source.Name, x = x, y = y, width = image.Width, height = image.Height, borderLeft = left, borderTop = top, borderRight = right, borderBottom = bottom });
            x += image.Width + Gap;
            rowHeight = Math.Max(rowHeight, image.Height);
        }

        using var sheet = new SKBitmap(width, y + rowHeight, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        for (var i = 0; i < images.Length; i++)
            for (var row = 0; row < images[i].Image.Height; row++)
                for (var column = 0; column < images[i].Image.Width; column++)
                    sheet.SetPixel(sprites[i].x + column, sprites[i].y + row, images[i].Image.GetPixel(column, row));
        return (sheet.Encode(SKEncodedImageFormat.Png, 100).ToArray(), sprites);
    }

    static (int Left, int Top, int Right, int Bottom) Border(SourceFile picture)
    {
        if (SourceFile.Options(picture.Origin) is not { } options || !options.TryGetProperty("border", out var border)) return default;
        if (border.ValueKind == JsonValueKind.Number) return (border.GetInt32(), border.GetInt32(), border.GetInt32(), border.GetInt32());
        return (border[0].GetInt32(), border[1].GetInt32(), border[2].GetInt32(), border[3].GetInt32());
    }
}
