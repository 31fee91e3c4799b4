using System.Runtime.InteropServices;

namespace Trelm.UI;

/// <summary>Fills the quads of a label: its glyphs, underlines and effects.</summary>
public sealed partial class UILabel
{
    static readonly Vector2[] effectSteps = [new(1f, -1f), new(-1f, 1f), new(1f, 1f), new(-1f, -1f), new(-1f, 0f), new(1f, 0f), new(0f, 1f), new(0f, -1f)];

    int EffectCopies => mEffectKind switch
    {
        LabelEffect.Shadow => 1,
        LabelEffect.Outline => 4,
        LabelEffect.Outline8 => 8,
        _ => 0,
    };

    void UseTexture(Texture texture)
    {
        if (ReferenceEquals(filledFrom, texture)) return;
        filledFrom = texture;
        panel?.content.BuildAgain();
    }

    void AddGlyphs(List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        var atlas = GlyphAtlas.Shared;
        var pixels = PixelSize(printedFontSize);
        float size = printedFontSize, unit = size / pixels;
        var place = localRect;
        var (left, top) = (place.X, place.Top - (mHeight - layout.Size.Y) * (1f - pivotOffset.Y));
        var own = mColor with { A = GetShownAlpha() };
        GlyphId? line = null;

        foreach (ref readonly var glyph in layout.Glyphs)
        {
            var color = own;
            if (content.TryGetColor(glyph.Character, out var tint)) color = tint with { A = tint.A * own.A };
            var lineTop = top - glyph.Line * TextLayout.LinePitch * size;
            // Round the baseline to whole pixels, so that the horizontal strokes of the letters stay sharp.
            var baseline = MathF.Round((top + glyph.Y) / unit) * unit;
            ref readonly var picture = ref atlas.Find(glyph.Id, pixels);
            if (!picture.IsEmpty)
            {
                var shape = picture.Place;
                Add(new(left + glyph.X + shape.X * size, baseline + shape.Y * size, shape.Width * size, shape.Height * size), picture.Uv, color, lineTop);
            }
            if (!content.IsUnderlined(glyph.Character) || glyph.Advance <= 0f) continue;
            // The underline is the middle part of the '_' glyph, stretched to the width of the character.
            line ??= mFont!.Find('_');
            ref readonly var stroke = ref atlas.Find(line.Value, pixels);
            Add(new(left + glyph.X, baseline + stroke.Place.Y * size, glyph.Advance, stroke.Place.Height * size),
                stroke.Uv with { X = stroke.Uv.X + stroke.Uv.Width * 0.25f, Width = stroke.Uv.Width * 0.5f }, color, lineTop);
        }

        void Add(Rect quad, Rect uv, Color color, float lineTop)
        {
            var (lower, upper) = (color, color);
            if (mApplyGradient) (lower, upper) = (Shade(quad.Y), Shade(quad.Top));
            Vertex(quad.X, quad.Y, uv.X, uv.Y, lower);
            Vertex(quad.X, quad.Top, uv.X, uv.Top, upper);
            Vertex(quad.Right, quad.Top, uv.Right, uv.Top, upper);
            Vertex(quad.Right, quad.Y, uv.Right, uv.Y, lower);

            Color Shade(float y) => color * Color.Lerp(mGradientTop, mGradientBottom, (lineTop - y) / size);
        }

        void Vertex(float x, float y, float u, float v, Color color)
        {
            verts.Add(new(x, y, 0f));
            uvs.Add(new(u, v));
            cols.Add(color);
        }
    }

    /// <summary>
    /// Adds the shadow or outline, which consists of shifted copies of the text.
    /// They are inserted before the text, so that they lie behind it.
    /// </summary>
    void AddEffect(int first, List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        var (copies, count) = (EffectCopies, verts.Count - first);
        if (copies == 0 || count == 0) return;
        var size = first + count * (copies + 1);
        CollectionsMarshal.SetCount(verts, size);
        CollectionsMarshal.SetCount(uvs, size);
        CollectionsMarshal.SetCount(cols, size);
        var places = CollectionsMarshal.AsSpan(verts)[first..];
        var parts = CollectionsMarshal.AsSpan(uvs)[first..];
        var colors = CollectionsMarshal.AsSpan(cols)[first..];
        for (var copy = copies; copy >= 0; copy--)
        {
            var step = copy == copies ? default : new Vector3(effectSteps[copy] * mEffectReach, 0f);
            for (var i = 0; i < count; i++)
            {
                var to = copy * count + i;
                places[to] = places[i] + step;
                parts[to] = parts[i];
                colors[to] = copy == copies ? colors[i] : mEffectColor with { A = mEffectColor.A * ShareOf(colors[copies * count + i].A) };
            }
        }

        // The copies overlap, so a half transparent text would have an outline that is too dark.
        // Reduce the alpha of each copy, so that all of them together are as opaque as the text.
        float ShareOf(float alpha) => alpha < 1f ? 1f - MathF.Pow(1f - alpha, 1f / copies) : 1f;
    }
}
