using Trelm.Content;

namespace Trelm.UI;

/// <summary>The picture that every screen is made of: a sprite of an atlas or a whole texture, which it holds for as long as it shows it.</summary>
public class UIImage : AtlasPicture
{
    [Serialised("texture")] Texture? mTexture;
    [Serialised("material")] Material? mMaterial;

    /// <summary>Drawn in one go with the texts of its panel.</summary>
    public bool mIsBatchImageAndText;

    Shader? mShader;

    /// <summary>What is held now, whatever was written to the fields since.</summary>
    EngineObject? held;
    bool isSleeping = true;

    /// <summary>The loose texture. Writing it takes no hold and draws nothing anew: see <see cref="mainTexture"/>.</summary>
    [Exposed] public Texture? texture { get => mTexture; set => mTexture = value; }

    /// <summary>Writing another texture than the drawn one shows it instead of the atlas.</summary>
    [Exposed]
    public override Texture? mainTexture
    {
        get => mAtlas.IsAlive() && mAtlas.atlasMaterial.IsAlive() ? mAtlas.texture : mTexture;
        set
        {
            if (ReferenceEquals(value, mTexture)) return;
            if (mAtlas is not null) atlas = null;
            Hold(value);
            mTexture = value;
            if (isAloneInDrawCall && mMaterial is null)
            {
                batch!.mainTexture = value;
                FillAgain();
            }
            else Rejoin();
        }
    }

    [Exposed]
    public override PictureAtlas? atlas
    {
        get => mAtlas;
        set
        {
            if (value is not null) mTexture = null;
            if (ReferenceEquals(value, mAtlas)) return;
            Hold(value.IsAlive() ? value.Object : null);
            base.atlas = value;
        }
    }

    [Exposed]
    public override Material? material
    {
        get => mIsBatchImageAndText && panel is { } owner ? owner.MatBatchImageLabel
            : mMaterial.IsAlive() ? mMaterial
            : base.material;
        set
        {
            if (ReferenceEquals(value, mMaterial)) return;
            mMaterial = value;
            mShader = null;
            Rejoin();
        }
    }

    [Exposed]
    public override Shader? shader
    {
        get => mIsBatchImageAndText && panel is not null ? WidgetPanel.ShaderBatchImageLabel
            : mMaterial.IsAlive() ? mMaterial.Shader
            : mShader.IsAlive() ? mShader : mShader = KivuShaderLoader.LoadShader(WidgetShaders.Picture);
        set
        {
            if (ReferenceEquals(value, mShader)) return;
            var isAlone = isAloneInDrawCall && mMaterial is null;
            mShader = value;
            if (isAlone) batch!.shader = value;
            else
            {
                mMaterial = null;
                Rejoin();
            }
        }
    }

    [Exposed] public bool isValid => GetAtlasSprite() is not null;

    [Exposed]
    public override bool premultipliedAlpha => mAtlas.IsAlive()
        ? base.premultipliedAlpha
        : material is { } own && own.IsAlive() && own.Shader is { } used && used.Name.Contains("Premultiplied", StringComparison.Ordinal);

    [Exposed] public override float GetBatchFlag() => 1f;
    [Exposed] public override bool IsBatch() => mIsBatchImageAndText;

    /// <summary>Accepts both names and does nothing.</summary>
    [Exposed] public void SetMainTextureByAtlasAndSprite(string atlasName, string spriteName) { }

    [Exposed] public void SetColor(float r, float g, float b, float a) => color = new(r, g, b, a);
    [Exposed] public void SetGradientTop(float r, float g, float b, float a) => gradientTop = new(r, g, b, a);
    [Exposed] public void SetGradientBottom(float r, float g, float b, float a) => gradientBottom = new(r, g, b, a);

    protected override void OnInit()
    {
        isSleeping = false;
        if (held is not null) UIImageResMgr.Instance?.Forget(this);
        base.OnInit();
    }

    protected override void OnDestroyed()
    {
        Hold(null);
        mTexture = null;
        mAtlas = null;
        base.OnDestroyed();
    }

    bool isAloneInDrawCall => batch is { widgetCount: 1 };

    /// <summary>Lets go of what was shown and takes hold of what is shown now, where that is counted at all.</summary>
    void Hold(EngineObject? asset)
    {
        if (held is not null)
        {
            if (held.IsAlive()) ResourcesMgr.Instance.Unload(held);
            if (isSleeping) UIImageResMgr.Instance?.Forget(this);
            held = null;
        }
        if (!App.IsPlaying || !asset.IsAlive() || !ResourcesMgr.Instance.AddRef(asset)) return;
        held = asset;
        if (isSleeping) UIImageResMgr.Instance?.Remember(this, asset);
    }
}
