namespace Trelm.Engine;

/// <summary>
/// Base class of pictures that shaders can read. The texture coordinate v = 0 is the bottom row. When a texture was destroyed, shaders use
/// their default texture instead.
/// </summary>
public abstract class Texture : EngineObject
{
    /// <summary>Longest side in texels that every supported graphics card can handle.</summary>
    public const int MaxSize = 16384;

    public int Width { get; private protected set; }
    public int Height { get; private protected set; }
    public TextureFormat Format { get; private protected set; }
    public bool HasMips { get; private protected set; }

    /// <summary>Number of mip levels, including the texture itself. Each level has half the size of the previous one.</summary>
    public int MipCount => HasMips ? int.Log2(Math.Max(Width, Height)) + 1 : 1;

    /// <summary>Width and height of one texel in texture coordinates.</summary>
    public Vector2 TexelSize => new(1f / Width, 1f / Height);

    public TextureFilter Filter { get; set => Change(ref field, value); } = TextureFilter.Bilinear;
    public TextureWrap Wrap { get; set => Change(ref field, value); }

    static Texture() => App.RunEnded += static () => SkippedMipLevels = 0;

    /// <summary>
    /// Number of the most detailed mip levels that every <see cref="Texture2D"/> leaves out when it is drawn. 0 shows all details.
    /// </summary>
    public static int SkippedMipLevels
    {
        get;
        set
        {
            field = Math.Max(0, value);
            GlDevice.InvalidateMaterials();
        }
    }

    /// <summary>Uploads all changes and returns the texture on the graphics card.</summary>
    internal abstract GlTexture Upload(GlDevice device);

    private protected static void CheckSize(int width, int height)
    {
        var isValid = width is > 0 and <= MaxSize && height is > 0 and <= MaxSize;
        if (!isValid) throw new ArgumentException($"A texture cannot have {width} x {height} texels. Each side needs 1 to {MaxSize}.");
    }

    /// <summary>Changes a setting and makes sure that materials with the texture are applied again.</summary>
    private protected static void Change<T>(ref T field, T value)
    {
        field = value;
        GlDevice.InvalidateMaterials();
    }
}
