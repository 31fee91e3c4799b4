namespace Trelm.UI;

/// <summary>
/// Finds the regions that clip the content of a panel, which are its own and those of the panels above it, and passes them to the shader.
/// </summary>
static class ClipRegions
{
    static readonly ShaderProperty clipX = "_ClipX", clipY = "_ClipY", clipFade = "_ClipFade", clipMask = "_ClipTex";

    /// <summary>Returns the number of clipping panels, from the given one upwards.</summary>
    public static int Count(WidgetPanel panel)
    {
        var count = 0;
        for (AnchoredRect? above = panel; above is not null; above = above.parent)
            if (above is WidgetPanel { clipsContent: true }) count++;
        return count;
    }

    /// <summary>
    /// Passes the clip regions to the shader of a material. The matrix converts from the space in which the material's vertices are given
    /// to the world.
    /// </summary>
    public static void Write(WidgetPanel panel, Material material, int count, in Matrix toWorld)
    {
        Span<Vector4> x = stackalloc Vector4[count], y = stackalloc Vector4[count], fade = stackalloc Vector4[count];
        var i = 0;
        for (AnchoredRect? above = panel; above is not null; above = above.parent)
        {
            if (above is not WidgetPanel { clipsContent: true } clip) continue;
            var toClip = clip.Transform.WorldToLocal * toWorld;
            // The centre of the region (X and Y), and its width (Z) and height (W).
            var region = clip.shownRegion;
            // An empty region counts as one unit, so that nothing is divided by zero.
            var halfSize = Vector2.Max(new Vector2(region.Z, region.W) * 0.5f, new(0.5f));
            // With these two rows of a matrix, the shader converts a vertex so that the edges of the region lie at -1 and 1.
            // The third column is left out, because the shader does not use the z of the vertex.
            x[i] = new(toClip[0, 0] / halfSize.X, toClip[0, 1] / halfSize.X, (toClip[0, 3] - region.X) / halfSize.X, 0f);
            y[i] = new(toClip[1, 0] / halfSize.Y, toClip[1, 1] / halfSize.Y, (toClip[1, 3] - region.Y) / halfSize.Y, 0f);
            // In the same scale, a soft edge has the width softEdge / halfSize. The shader multiplies by the inverse of this width.
            // A region without soft edges gets very narrow ones, so that nothing is divided by zero.
            fade[i] = new(halfSize / Vector2.Max(clip.softEdge, new(0.01f)), 0f, 0f);
            i++;
        }
        material.SetVectors(clipX, x);
        material.SetVectors(clipY, y);
        material.SetVectors(clipFade, fade);
        if (panel.clipping == Clipping.TextureClip) material.SetTexture(clipMask, panel.maskTexture);
    }
}
