namespace Trelm.Engine;

/// <summary>A texture that can be drawn into.</summary>
public sealed class RenderTexture : Texture
{
    static readonly List<(RenderTexture Texture, int ReturnedIn)> idle = [];

    GlTarget? gpu;
    bool isIdle, hasOldMips;

    /// <param name="depthBits">0 for none; a camera gives itself depth anyway.</param>
    public RenderTexture(int width, int height, int depthBits = 0, TextureFormat format = TextureFormat.Rgba32, bool mips = false)
    {
        CheckSize(width, height);
        (Width, Height, Format, HasMips, DepthBits) = (width, height, format, mips, depthBits);
        Wrap = TextureWrap.Clamp;
    }

    /// <summary>What is drawn into and read from now; null is the screen.</summary>
    public static RenderTexture? Active
    {
        get => field == null ? null : field;
        set;
    }

    public int DepthBits { get; }

    /// <summary>Makes the mips anew whenever something was drawn into it.</summary>
    public bool AutoMips { get; set; } = true;

    /// <summary>Whether this graphics card can draw into textures of that format; without a window nobody draws, and any will do.</summary>
    public static bool Supports(TextureFormat format)
    {
        if (GlDevice.Current is not { } device) return true;
        using var probe = new GlTarget(device, 1, 1, format, levels: 1, withDepth: false);
        return probe.IsComplete;
    }

    /// <summary>Takes memory on the graphics card now and not at first use.</summary>
    public void Create()
    {
        if (GlDevice.Current is { } device) Target(device);
    }

    /// <summary>Gives the memory back; drawing into it takes new memory.</summary>
    public void Release()
    {
        gpu?.Dispose();
        gpu = null;
        GlDevice.Epoch++;
    }

    /// <summary>Borrows one for a short while: its content is undefined.</summary>
    public static RenderTexture GetTemporary(int width, int height, int depthBits = 0, TextureFormat format = TextureFormat.Rgba32)
    {
        for (var i = idle.Count - 1; i >= 0; i--)
        {
            var (texture, _) = idle[i];
            if (texture.Width != width || texture.Height != height || texture.DepthBits != depthBits || texture.Format != format) continue;
            idle.RemoveAt(i);
            texture.isIdle = false;
            return texture;
        }
        return new(width, height, depthBits, format) { Name = "temporary" };
    }

    public static void ReleaseTemporary(RenderTexture? texture)
    {
        if (texture == null || texture.isIdle) return;
        texture.isIdle = true;
        texture.Filter = TextureFilter.Bilinear;
        texture.Wrap = TextureWrap.Clamp;
        idle.Add((texture, Clock.Frame));
    }

    /// <summary>Gives up what nobody has borrowed for some frames.</summary>
    internal static void TrimTemporary()
    {
        const int keptFrames = 16;
        for (var i = idle.Count - 1; i >= 0; i--)
        {
            if (Clock.Frame - idle[i].ReturnedIn <= keptFrames) continue;
            DestroyNow(idle[i].Texture);
            idle.RemoveAt(i);
        }
    }

    internal GlTarget Target(GlDevice device)
    {
        if (gpu is not null) return gpu;
        gpu = new(device, Width, Height, Format, MipCount, DepthBits > 0);
        if (!gpu.IsComplete) Log.Error($"This graphics card cannot draw into '{Name}', a texture of the format {Format}.");
        return gpu;
    }

    internal override GlTexture Upload(GlDevice device)
    {
        var texture = Target(device).Texture;
        if (hasOldMips) texture.MakeMips();
        hasOldMips = false;
        texture.Sample(Filter, Wrap, 0);
        return texture;
    }

    /// <summary>The mips are made when somebody next looks at it: it may be drawn into several times before.</summary>
    internal void RenewMips()
    {
        if (!HasMips || !AutoMips) return;
        hasOldMips = true;
        GlDevice.Epoch++;
    }

    protected override void OnRelease() => Release();
}
