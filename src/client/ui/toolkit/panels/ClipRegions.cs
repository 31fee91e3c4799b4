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

    /// <summary>Writes the clip regions into a material. The matrix leads from the space of the material's vertices to the world.</summary>
    public static void Write(WidgetPanel panel, Material material, int count, in Matrix toWorld)
    {
        Span<Vector4> x = stackalloc Vector4[count], y = stackalloc Vector4[count], fade = stackalloc Vector4[count];
        var at = 0;
        for (AnchoredRect? above = panel; above is not null; above = above.parent)
        {
            if (above is not WidgetPanel { clipsContent: true } clip) continue;
            var toClip = clip.Transform.WorldToLocal * toWorld;
            var region = clip.shownRegion;
            Vector2 half = Vector2.Max(new Vector2(region.Z, region.W) * 0.5f, new(0.5f));
            x[at] = new(toClip[0, 0] / half.X, toClip[0, 1] / half.X, (toClip[0, 3] - region.X) / half.X, 0f);
            y[at] = new(toClip[1, 0] / half.Y, toClip[1, 1] / half.Y, (toClip[1, 3] - region.Y) / half.Y, 0f);
            fade[at] = new(half / Vector2.Max(clip.softEdge, new(0.01f)), 0f, 0f);
            at++;
        }
        material.SetVectors(clipX, x);
        material.SetVectors(clipY, y);
        material.SetVectors(clipFade, fade);
        if (panel.clipping == Clipping.TextureClip) material.SetTexture(clipMask, panel.maskTexture);
    }
}
