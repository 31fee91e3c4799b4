using Silk.NET.OpenGL;

namespace Trelm.Engine;

/// <summary>A texture on the graphics card.</summary>
sealed unsafe class GlTexture : IDisposable
{
    readonly GlDevice device;
    readonly GlName name;
    readonly int width, height, levels;
    readonly TextureFormat format;

    /// <summary>The filter that was sent to the driver last, or null when none was sent yet.</summary>
    TextureFilter? filter;

    /// <summary>The wrap mode that was sent to the driver last, or null when none was sent yet.</summary>
    TextureWrap? wrap;

    /// <summary>The most detailed mip level that shaders read.</summary>
    int firstLevel;

    /// <summary>Allocates a texture on the graphics card. Its content is undefined at first.</summary>
    /// <param name="levels">Number of mip levels, including the texture itself.</param>
    public GlTexture(GlDevice device, int width, int height, TextureFormat format, int levels)
    {
        (this.device, this.width, this.height, this.format, this.levels) = (device, width, height, format, levels);
        name = new(device, GlKind.Texture, (long)width * height * format.BytesPerPixel());
        device.Bind(GlDevice.WorkUnit, this);
        var (internalFormat, pixelFormat, type) = Layout(format);
        for (var level = 0; level < levels; level++)
        {
            var levelWidth = (uint)Math.Max(1, width >> level);
            var levelHeight = (uint)Math.Max(1, height >> level);
            device.Gl.TexImage2D(
                TextureTarget.Texture2D, level, internalFormat, levelWidth, levelHeight, border: 0, pixelFormat, type, pixels: null);
        }
        Set(TextureParameterName.TextureMaxLevel, levels - 1);
        if (format == TextureFormat.Alpha8) ShowAsAlpha();
    }

    public uint Id => name.Id;

    /// <summary>Returns true when the texture can be used for this size and format.</summary>
    public bool Fits(int width, int height, TextureFormat format) => this.width == width && this.height == height && this.format == format;

    /// <summary>Uploads some rows and updates the mip levels. <paramref name="pixels"/> contains the whole texture.</summary>
    public void Write(ReadOnlySpan<byte> pixels, int firstRow, int rows)
    {
        device.Bind(GlDevice.WorkUnit, this);
        var (_, pixelFormat, type) = Layout(format);
        // By default, OpenGL expects each row to begin at a multiple of four bytes.
        device.Gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        fixed (byte* start = pixels[(firstRow * width * format.BytesPerPixel())..])
            device.Gl.TexSubImage2D(
                TextureTarget.Texture2D, level: 0, xoffset: 0, yoffset: firstRow, (uint)width, (uint)rows, pixelFormat, type, start);
        MakeMips();
    }

    /// <summary>Downloads the whole texture, row by row from the bottom.</summary>
    public void Read(Span<byte> pixels)
    {
        device.Bind(GlDevice.WorkUnit, this);
        var (_, pixelFormat, type) = Layout(format);
        // By default, OpenGL begins each row at a multiple of four bytes.
        device.Gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        fixed (byte* start = pixels) device.Gl.GetTexImage(TextureTarget.Texture2D, level: 0, pixelFormat, type, start);
    }

    /// <summary>Computes all further mip levels from the first one.</summary>
    public void MakeMips()
    {
        if (levels < 2) return;
        device.Bind(GlDevice.WorkUnit, this);
        // OpenGL computes the mip levels from the first one that shaders read, so this has to be level 0.
        if (firstLevel != 0)
        {
            firstLevel = 0;
            Set(TextureParameterName.TextureBaseLevel, 0);
        }
        device.Gl.GenerateMipmap(TextureTarget.Texture2D);
    }

    /// <summary>Sets how shaders read the texture. Mip levels before <paramref name="firstLevel"/> are left out.</summary>
    public void Sample(TextureFilter filter, TextureWrap wrap, int firstLevel)
    {
        if (filter == this.filter && wrap == this.wrap && firstLevel == this.firstLevel) return;
        (this.filter, this.wrap, this.firstLevel) = (filter, wrap, firstLevel);
        device.Bind(GlDevice.WorkUnit, this);
        var withoutMips = filter == TextureFilter.Point ? GLEnum.Nearest : GLEnum.Linear;
        var withMips = filter switch
        {
            TextureFilter.Point => GLEnum.NearestMipmapNearest,
            TextureFilter.Bilinear => GLEnum.LinearMipmapNearest,
            _ => GLEnum.LinearMipmapLinear,
        };
        var edge = wrap switch
        {
            TextureWrap.Clamp => GLEnum.ClampToEdge,
            TextureWrap.Mirror => GLEnum.MirroredRepeat,
            _ => GLEnum.Repeat,
        };
        Set(TextureParameterName.TextureMagFilter, (int)withoutMips);
        Set(TextureParameterName.TextureMinFilter, (int)(levels < 2 ? withoutMips : withMips));
        Set(TextureParameterName.TextureWrapS, (int)edge);
        Set(TextureParameterName.TextureWrapT, (int)edge);
        Set(TextureParameterName.TextureBaseLevel, firstLevel);
    }

    public void Dispose()
    {
        device.Forget(this);
        name.Dispose();
    }

    /// <summary>Makes shaders see the only channel of the texture as alpha, and white as the colour.</summary>
    void ShowAsAlpha()
    {
        Set(TextureParameterName.TextureSwizzleR, (int)GLEnum.One);
        Set(TextureParameterName.TextureSwizzleG, (int)GLEnum.One);
        Set(TextureParameterName.TextureSwizzleB, (int)GLEnum.One);
        Set(TextureParameterName.TextureSwizzleA, (int)GLEnum.Red);
    }

    void Set(TextureParameterName parameter, int value) => device.Gl.TexParameter(TextureTarget.Texture2D, parameter, value);

    /// <summary>Returns how OpenGL stores a format on the graphics card, and how the texels are laid out in memory.</summary>
    public static (InternalFormat Internal, PixelFormat Pixels, PixelType Type) Layout(TextureFormat format) => format switch
    {
        TextureFormat.Rgb24 => (InternalFormat.Rgb8, PixelFormat.Rgb, PixelType.UnsignedByte),
        TextureFormat.Rgb565 => (InternalFormat.Rgb565, PixelFormat.Rgb, PixelType.UnsignedShort565),
        TextureFormat.Argb1555 => (InternalFormat.Rgb5A1, PixelFormat.Bgra, PixelType.UnsignedShort1555Rev),
        TextureFormat.R8 or TextureFormat.Alpha8 => (InternalFormat.R8, PixelFormat.Red, PixelType.UnsignedByte),
        TextureFormat.RgbaHalf => (InternalFormat.Rgba16f, PixelFormat.Rgba, PixelType.HalfFloat),
        TextureFormat.RgbaFloat => (InternalFormat.Rgba32f, PixelFormat.Rgba, PixelType.Float),
        TextureFormat.Depth => (InternalFormat.DepthComponent24, PixelFormat.DepthComponent, PixelType.UnsignedInt),
        _ => (InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte),
    };
}
