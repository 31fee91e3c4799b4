namespace Trelm.UI;

/// <summary>Shows a texture, or a part of it, without an atlas.</summary>
public sealed class TexturePicture : Picture
{
    [Serialised("texture")] Texture? mTexture;
    [Serialised("material")] Material? mMaterial;
    Shader? mShader;

    /// <summary>The shown part as fractions of the texture: left, bottom, width, height.</summary>
    [Serialised("part")] Vector4 mPart = new(0f, 0f, 1f, 1f);

    public override Texture? mainTexture
    {
        get => mTexture ?? base.mainTexture;
        set => Replace(ref mTexture, value);
    }

    public override Material? material { get => mMaterial; set => Replace(ref mMaterial, value); }
    public override Shader? shader { get => mShader ?? base.shader; set => Replace(ref mShader, value); }

    public Vector4 part { get => mPart; set => Change(ref mPart, value); }

    public override Rect uvRect
    {
        get
        {
            var whole = base.uvRect;
            return new(mPart.X * whole.Width, mPart.Y * whole.Height, mPart.Z * whole.Width, mPart.W * whole.Height);
        }
    }

    /// <summary>
    /// Sets the texture, material or shader. Widgets in one draw call share all three, so the widget has to be sorted into another one.
    /// </summary>
    void Replace<T>(ref T? field, T? value) where T : class
    {
        if (ReferenceEquals(field, value)) return;
        field = value;
        RejoinPanel();
    }
}
