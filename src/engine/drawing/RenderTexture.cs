namespace Trelm.Engine;

/// <summary>A texture that can be drawn into.</summary>
public sealed class RenderTexture : Texture
{
    /// <summary>The pool of unused temporary textures, each with the number of the frame in which it was released.</summary>
    static readonly List<(RenderTexture Texture, int ReleasedInFrame)> unused = [];

    /// <summary>The texture on the graphics card, or null while no memory is allocated.</summary>
    GlTarget? gpu;
    bool isUnused, hasOldMips;

    /// <param name="depthBits">0 for a texture without a depth buffer. A camera that draws to the texture adds one when needed.</param>
    public RenderTexture(int width, int height, int depthBits = 0, TextureFormat format = TextureFormat.Rgba32, bool mips = false)
    {
        CheckSize(width, height);
        (Width, Height, Format, HasMips, DepthBits) = (width, height, format, mips, depthBits);
        Wrap = TextureWrap.Clamp;
    }

    /// <summary>
    /// The target of commands and copies outside of a camera's drawing, and the texture from which pixels are read. Null for the screen.
    /// </summary>
    public static RenderTexture? Active
    {
        // A destroyed object equals null, but operators such as ?? do not know that. So return a real null.
        get => field == null ? null : field;
        set;
    }

    public int DepthBits { get; }

    /// <summary>True to update the mipmaps after something was drawn to the texture.</summary>
    public bool AutoMips { get; set; } = true;

    /// <summary>
    /// Returns true when the graphics card can draw to textures of this format. Without a window, nothing is drawn and all formats are
    /// accepted.
    /// </summary>
    public static bool Supports(TextureFormat format)
    {
        if (GlDevice.Current is not { } device) return true;
        using var probe = new GlTarget(device, 1, 1, format, levels: 1, withDepth: false);
        return probe.IsComplete;
    }

    /// <summary>Allocates the memory on the graphics card now instead of at first use.</summary>
    public void Create()
    {
        if (GlDevice.Current is { } device) Target(device);
    }

    /// <summary>Frees the memory on the graphics card. The next use of the texture allocates it again.</summary>
    public void Release()
    {
        gpu?.Dispose();
        gpu = null;
        GlDevice.InvalidateMaterials();
    }

    /// <summary>Takes a texture from a pool. Its content is undefined. Return it with <see cref="ReleaseTemporary"/>.</summary>
    public static RenderTexture GetTemporary(int width, int height, int depthBits = 0, TextureFormat format = TextureFormat.Rgba32)
    {
        for (var i = unused.Count - 1; i >= 0; i--)
        {
            var (texture, _) = unused[i];
            var hasSameSize = texture.Width == width && texture.Height == height;
            if (!hasSameSize || texture.DepthBits != depthBits || texture.Format != format) continue;
            unused.RemoveAt(i);
            texture.isUnused = false;
            return texture;
        }
        return new(width, height, depthBits, format) { Name = "temporary" };
    }

    /// <summary>Returns a texture to the pool. Releasing the same texture twice has no further effect.</summary>
    public static void ReleaseTemporary(RenderTexture? texture)
    {
        if (texture == null || texture.isUnused) return;
        texture.isUnused = true;
        texture.Filter = TextureFilter.Bilinear;
        texture.Wrap = TextureWrap.Clamp;
        unused.Add((texture, Clock.Frame));
    }

    /// <summary>Destroys the textures of the pool that have not been used for some frames.</summary>
    internal static void TrimTemporary()
    {
        const int keptFrames = 16;
        for (var i = unused.Count - 1; i >= 0; i--)
        {
            if (Clock.Frame - unused[i].ReleasedInFrame <= keptFrames) continue;
            DestroyNow(unused[i].Texture);
            unused.RemoveAt(i);
        }
    }

    /// <summary>Returns the texture on the graphics card, for drawing to it. The first call allocates the memory.</summary>
    internal GlTarget Target(GlDevice device)
    {
        if (gpu is not null) return gpu;
        gpu = new(device, Width, Height, Format, MipCount, DepthBits > 0);
        if (!gpu.IsComplete) Log.Error($"This graphics card cannot draw to the texture '{Name}', because it has the format {Format}.");
        return gpu;
    }

    /// <summary>Returns the texture on the graphics card, for shaders that read it. Updates its mipmaps if they are outdated.</summary>
    internal override GlTexture Upload(GlDevice device)
    {
        var texture = Target(device).Texture;
        if (hasOldMips) texture.MakeMips();
        hasOldMips = false;
        texture.Sample(Filter, Wrap, firstLevel: 0);
        return texture;
    }

    /// <summary>
    /// Marks the mipmaps as outdated. They are only updated when the texture is next read, because it may be drawn to several times before.
    /// </summary>
    internal void MarkMipsOutdated()
    {
        if (!HasMips || !AutoMips) return;
        hasOldMips = true;
        GlDevice.InvalidateMaterials();
    }

    protected override void OnRelease() => Release();
}
