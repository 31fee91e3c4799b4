using Trelm.Content;

namespace Trelm.UI;

/// <summary>
/// The image widget that most screens use. It shows a picture from an atlas or a whole texture. The atlas or texture is an asset, on which
/// the image holds a reference. So the asset stays loaded until the image shows another one or is destroyed.
/// </summary>
public class UIImage : AtlasPicture
{
    [Serialised("texture")] Texture? mTexture;
    [Serialised("material")] Material? mMaterial;

    /// <summary>True to draw this image in one batch with the texts of its panel.</summary>
    public bool mIsBatchImageAndText;

    /// <summary>The shader for an image without a material of its own.</summary>
    Shader? mShader;

    /// <summary>
    /// The asset on which this image holds a reference, or null. The texture and atlas fields can be written without taking a reference, so
    /// they may name another asset.
    /// </summary>
    EngineObject? referencedAsset;

    /// <summary>
    /// True until this image has become active for the first time. Before that, the engine does not tell the image when it is destroyed, so
    /// <see cref="UIImageResMgr"/> releases its reference instead.
    /// </summary>
    bool isSleeping = true;

    /// <summary>
    /// The texture that is shown when there is no atlas. Setting this property takes no reference and does not redraw the image;
    /// <see cref="mainTexture"/> does both.
    /// </summary>
    [Exposed] public Texture? texture { get => mTexture; set => mTexture = value; }

    /// <summary>
    /// The texture that is drawn. Setting a new texture removes the atlas, so that the whole texture is shown instead of a picture from the
    /// atlas.
    /// </summary>
    [Exposed]
    public override Texture? mainTexture
    {
        get => mAtlas.IsAlive() && mAtlas.atlasMaterial.IsAlive() ? mAtlas.texture : mTexture;
        set
        {
            if (ReferenceEquals(value, mTexture)) return;
            if (mAtlas is not null) atlas = null;
            HoldReference(value);
            mTexture = value;
            // An image that is alone in its draw call can change the texture there. Otherwise the panel has to sort the image into another
            // draw call, because all widgets in one use the same texture.
            if (isAloneInDrawCall && mMaterial is null)
            {
                batch!.mainTexture = value;
                FillAgain();
            }
            else RejoinPanel();
        }
    }

    [Exposed]
    public override PictureAtlas? atlas
    {
        get => mAtlas;
        set
        {
            // An image shows either a picture from an atlas or a whole texture.
            if (value is not null) mTexture = null;
            if (ReferenceEquals(value, mAtlas)) return;
            HoldReference(value.IsAlive() ? value.Object : null);
            base.atlas = value;
        }
    }

    /// <summary>
    /// The material to draw with: the one that images and texts share, the image's own, or that of the atlas. Setting it also resets the
    /// shader.
    /// </summary>
    [Exposed]
    public override Material? material
    {
        get
        {
            if (mIsBatchImageAndText && panel is { } owner) return owner.MatBatchImageLabel;
            return mMaterial.IsAlive() ? mMaterial : base.material;
        }
        set
        {
            if (ReferenceEquals(value, mMaterial)) return;
            mMaterial = value;
            mShader = null;
            RejoinPanel();
        }
    }

    /// <summary>The shader to draw with. Setting it replaces the image's own material.</summary>
    [Exposed]
    public override Shader? shader
    {
        get
        {
            if (mIsBatchImageAndText && panel is not null) return WidgetPanel.ShaderBatchImageLabel;
            if (mMaterial.IsAlive()) return mMaterial.Shader;
            if (!mShader.IsAlive()) mShader = KivuShaderLoader.LoadShader(WidgetShaders.Picture);
            return mShader;
        }
        set
        {
            if (ReferenceEquals(value, mShader)) return;
            // An image that is alone in its draw call can change the shader there. Otherwise the panel has to sort it into another one.
            var canChangeBatch = isAloneInDrawCall && mMaterial is null;
            mShader = value;
            if (canChangeBatch) batch!.shader = value;
            else
            {
                mMaterial = null;
                RejoinPanel();
            }
        }
    }

    /// <summary>True when the image shows a picture that exists in its atlas.</summary>
    [Exposed] public bool isValid => GetAtlasSprite() is not null;

    [Exposed]
    public override bool premultipliedAlpha
    {
        get
        {
            if (mAtlas.IsAlive()) return base.premultipliedAlpha;
            var currentMaterial = material;
            if (!currentMaterial.IsAlive() || currentMaterial.Shader is not { } currentShader) return false;
            // Shaders for such textures have this word in their name.
            return currentShader.Name.Contains("Premultiplied", StringComparison.Ordinal);
        }
    }

    [Exposed] public override float GetBatchFlag() => 1f;
    [Exposed] public override bool IsBatch() => mIsBatchImageAndText;

    /// <summary>Does nothing. It exists for scripts that call it.</summary>
    [Exposed] public void SetMainTextureByAtlasAndSprite(string? atlasName, string? spriteName) { }

    [Exposed] public void SetColor(float r, float g, float b, float a) => color = new(r, g, b, a);
    [Exposed] public void SetGradientTop(float r, float g, float b, float a) => gradientTop = new(r, g, b, a);
    [Exposed] public void SetGradientBottom(float r, float g, float b, float a) => gradientBottom = new(r, g, b, a);

    protected override void OnInit()
    {
        isSleeping = false;
        if (referencedAsset is not null) UIImageResMgr.Instance?.StopWatching(this);
        base.OnInit();
    }

    protected override void OnDestroyed()
    {
        HoldReference(null);
        mTexture = null;
        mAtlas = null;
        base.OnDestroyed();
    }

    /// <summary>True when no other widget is drawn together with this one.</summary>
    bool isAloneInDrawCall => batch is { widgetCount: 1 };

    /// <summary>
    /// Releases the reference on the previous asset and takes one on the new asset. Assets that the content system did not load have no
    /// reference count, so nothing is held for them.
    /// </summary>
    void HoldReference(EngineObject? asset)
    {
        if (referencedAsset is not null)
        {
            if (referencedAsset.IsAlive()) ResourcesMgr.Instance.Unload(referencedAsset);
            if (isSleeping) UIImageResMgr.Instance?.StopWatching(this);
            referencedAsset = null;
        }
        if (!App.IsPlaying || !asset.IsAlive()) return;
        var hasReferenceCount = ResourcesMgr.Instance.AddRef(asset);
        if (!hasReferenceCount) return;
        referencedAsset = asset;
        // While the image has never been active (isSleeping), the engine does not tell it when it is destroyed. UIImageResMgr watches for
        // this, and then releases the reference.
        if (isSleeping) UIImageResMgr.Instance?.Watch(this, asset);
    }
}
