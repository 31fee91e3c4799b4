using System.Runtime.InteropServices;

namespace Trelm.UI;

/// <summary>Fills the quads of a label: its glyphs, underlines and effects.</summary>
public sealed partial class UILabel
{
    /// <summary>Directions in which the copies of a shadow (the first one) and of an outline are shifted.</summary>
    static readonly Vector2[] effectDirections =
        [new(1f, -1f), new(-1f, 1f), new(1f, 1f), new(-1f, -1f), new(-1f, 0f), new(1f, 0f), new(0f, 1f), new(0f, -1f)];

    /// <summary>Number of copies of the text that the shadow or outline consists of.</summary>
    int EffectCopies => mEffectKind switch
    {
        LabelEffect.Shadow => 1,
        LabelEffect.Outline => 4,
        LabelEffect.Outline8 => 8,
        _ => 0,
    };

    /// <summary>Remembers the texture that contains the glyphs. With a new texture, the label needs another draw call.</summary>
    void UseTexture(Texture texture)
    {
        if (ReferenceEquals(glyphTexture, texture)) return;
        glyphTexture = texture;
        panel?.content.RequestNewBatches();
    }

    /// <summary>
    /// Adds the quads of all characters, and of their underlines. The layout gives positions in UI units from the top left corner of the
    /// text, and the glyph atlas gives the shape of each glyph as a fraction of the font size.
    /// </summary>
    void AddGlyphs(List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        var atlas = GlyphAtlas.Shared;
        var pixelSize = PixelSize(printedFontSize);
        float size = printedFontSize;
        var unitsPerPixel = size / pixelSize;
        var area = localRect;
        var left = area.X;
        // The pivot is also the vertical alignment: the text lies at the top, in the middle or at the bottom of the label.
        var top = area.Top - (mHeight - layout.Size.Y) * (1f - pivotOffset.Y);
        var labelColor = mColor with { A = GetShownAlpha() };
        GlyphId? underscore = null;

        foreach (ref readonly var glyph in layout.Glyphs)
        {
            var color = labelColor;
            if (content.TryGetColor(glyph.Character, out var markupColor)) color = markupColor with { A = markupColor.A * labelColor.A };
            // Each line has its own colour gradient.
            var lineTop = top - glyph.Line * TextLayout.LinePitch * size;
            // Round the baseline to whole pixels, so that the horizontal strokes of the letters stay sharp.
            var baseline = MathF.Round((top + glyph.Y) / unitsPerPixel) * unitsPerPixel;
            ref readonly var picture = ref atlas.Find(glyph.Id, pixelSize);
            if (!picture.IsEmpty)
            {
                var shape = picture.Place;
                var quad = new Rect(left + glyph.X + shape.X * size, baseline + shape.Y * size, shape.Width * size, shape.Height * size);
                AddQuad(quad, picture.Uv, color, lineTop);
            }
            if (!content.IsUnderlined(glyph.Character) || glyph.Advance <= 0f) continue;

            // The underline is the middle half of the '_' glyph, stretched to the width of the character.
            // The soft ends of this glyph are left out, because they would leave gaps between neighbouring characters.
            underscore ??= mFont!.Find('_');
            ref readonly var line = ref atlas.Find(underscore.Value, pixelSize);
            var lineQuad = new Rect(left + glyph.X, baseline + line.Place.Y * size, glyph.Advance, line.Place.Height * size);
            var middle = line.Uv with { X = line.Uv.X + line.Uv.Width * 0.25f, Width = line.Uv.Width * 0.5f };
            AddQuad(lineQuad, middle, color, lineTop);
        }

        void AddQuad(Rect quad, Rect uv, Color color, float lineTop)
        {
            // A gradient gives the lower and the upper vertices different colours, depending on their distance from the top of the line.
            var bottomColor = color;
            var topColor = color;
            if (mApplyGradient)
            {
                bottomColor = ApplyGradient(color, lineTop - quad.Y);
                topColor = ApplyGradient(color, lineTop - quad.Top);
            }
            AddVertex(quad.X, quad.Y, uv.X, uv.Y, bottomColor);
            AddVertex(quad.X, quad.Top, uv.X, uv.Top, topColor);
            AddVertex(quad.Right, quad.Top, uv.Right, uv.Top, topColor);
            AddVertex(quad.Right, quad.Y, uv.Right, uv.Y, bottomColor);
        }

        Color ApplyGradient(Color color, float distanceFromTop) =>
            color * Color.Lerp(mGradientTop, mGradientBottom, distanceFromTop / size);

        void AddVertex(float x, float y, float u, float v, Color color)
        {
            verts.Add(new(x, y, 0f));
            uvs.Add(new(u, v));
            cols.Add(color);
        }
    }

    /// <summary>
    /// Adds the shadow or outline, which consists of shifted copies of the text. The copies are inserted before the vertices of the text,
    /// so that they lie behind the text.
    /// </summary>
    /// <param name="first">Index of the first vertex of the text.</param>
    void AddEffect(int first, List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        var copyCount = EffectCopies;
        var vertexCount = verts.Count - first;
        if (copyCount == 0 || vertexCount == 0) return;
        var newCount = first + vertexCount * (copyCount + 1);
        CollectionsMarshal.SetCount(verts, newCount);
        CollectionsMarshal.SetCount(uvs, newCount);
        CollectionsMarshal.SetCount(cols, newCount);
        var positions = CollectionsMarshal.AsSpan(verts)[first..];
        var texturePoints = CollectionsMarshal.AsSpan(uvs)[first..];
        var colors = CollectionsMarshal.AsSpan(cols)[first..];

        // The lists now have room for one block of vertices per copy, and a last block for the text, which is still in the first block.
        // Fill the blocks from the last to the first, because the first one is the source of all others.
        for (var block = copyCount; block >= 0; block--)
        {
            var isText = block == copyCount;
            var offset = isText ? default : new Vector3(effectDirections[block] * mEffectReach, 0f);
            for (var i = 0; i < vertexCount; i++)
            {
                var target = block * vertexCount + i;
                positions[target] = positions[i] + offset;
                texturePoints[target] = texturePoints[i];
                if (isText)
                {
                    colors[target] = colors[i];
                    continue;
                }
                var textAlpha = colors[copyCount * vertexCount + i].A;
                colors[target] = mEffectColor with { A = mEffectColor.A * AlphaOfCopy(textAlpha) };
            }
        }

        // The copies overlap, so a half transparent text would have an outline that is too dark.
        // Reduce the alpha of each copy, so that all of them together are as opaque as the text.
        float AlphaOfCopy(float textAlpha) => textAlpha < 1f ? 1f - MathF.Pow(1f - textAlpha, 1f / copyCount) : 1f;
    }
}
