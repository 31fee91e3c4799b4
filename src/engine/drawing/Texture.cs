namespace Trelm.Engine;

/// <summary>A picture that shaders can read: v = 0 is its bottom row. A destroyed one reads as the shader's default.</summary>
public abstract class Texture : EngineObject
{
    /// <summary>The longest side that every graphics card with our OpenGL can hold.</summary>
    public const int MaxSize = 16384;

    public int Width { get; private protected set; }
    public int Height { get; private protected set; }
    public TextureFormat Format { get; private protected set; }
    public bool HasMips { get; private protected set; }

    public int MipCount => HasMips ? int.Log2(Math.Max(Width, Height)) + 1 : 1;

    public Vector2 TexelSize => new(1f / Width, 1f / Height);

    public TextureFilter Filter { get; set => Change(ref field, value); } = TextureFilter.Bilinear;
    public TextureWrap Wrap { get; set => Change(ref field, value); }

    static Texture() => App.RunEnded += static () => MasterLimit = 0;

    /// <summary>How many of the finest mips every texture leaves out.</summary>
    public static int MasterLimit
    {
        get;
        set
        {
            field = Math.Max(0, value);
            GlDevice.Epoch++;
        }
    }

    /// <summary>The texture on the graphics card, brought up to date.</summary>
    internal abstract GlTexture Upload(GlDevice device);

    private protected static void CheckSize(int width, int height)
    {
        if (width is <= 0 or > MaxSize || height is <= 0 or > MaxSize) throw new ArgumentException($"There is no texture of {width} x {height}: each side has 1 to {MaxSize} texels.");
    }

    private protected static void Change<T>(ref T field, T value)
    {
        field = value;
        GlDevice.Epoch++;
    }
}
