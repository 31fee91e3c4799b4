using Trelm.Content;

namespace Trelm.UI;

/// <summary>The picture that every screen is made of: a sprite of an atlas or a whole texture, which it holds for as long as it shows it.</summary>
public class UIImage : UIBasicSprite
{
    [Serialised("atlas")] UIAtlas? mAtlas;
    [Serialised("texture")] Texture? mTexture;
    [Serialised("material")] Material? mMaterial;
    [Serialised("spriteName")] string mSpriteName = "";

    /// <summary>Drawn in one go with the texts of its panel.</summary>
    public bool mIsBatchImageAndText;

    Shader? mShader;
    UISpriteData? mSprite;
    bool isTextureSet, isAtlasSet, isSleeping = true;

    /// <summary>The loose texture. Writing it takes no hold and draws nothing anew: see <see cref="mainTexture"/>.</summary>
    [Exposed] public Texture? texture { get => mTexture; set => mTexture = value; }

    /// <summary>Writing another texture than the drawn one shows it instead of the atlas.</summary>
    [Exposed]
    public override Texture? mainTexture
    {
        get => mAtlas.IsAlive() && mAtlas.spriteMaterial.IsAlive() ? mAtlas.texture : mTexture;
        set
        {
            if (ReferenceEquals(value, mTexture)) return;
            ReleaseTexture();
            if (mAtlas is not null) atlas = null;
            isTextureSet = Hold(value);
            mTexture = value;
            if (isAloneInDrawCall && mMaterial is null)
            {
                drawCall!.mainTexture = value;
                MarkAsChanged();
            }
            else Rejoin();
        }
    }

    [Exposed]
    public UIAtlas? atlas
    {
        get => mAtlas;
        set
        {
            if (value is not null)
            {
                // first, because a sleeping image is remembered with one asset alone
                ReleaseTexture();
                mTexture = null;
            }
            if (ReferenceEquals(value, mAtlas)) return;
            ReleaseAtlas();
            isAtlasSet = value.IsAlive() && Hold(value.Object);
            mAtlas = value;
            mSprite = null;
            // an atlas without a chosen picture shows its first
            if (mSpriteName.Length == 0 && value.IsAlive() && value.spriteList.Count > 0) mSpriteName = value.spriteList[0].name;
            Rejoin();
        }
    }

    [Exposed]
    public string spriteName
    {
        get => mSpriteName;
        set
        {
            value ??= "";
            if (value == mSpriteName) return;
            mSpriteName = value;
            mSprite = null;
            MarkAsChanged();
        }
    }

    [Exposed]
    public override Material? material
    {
        get => mIsBatchImageAndText && panel is { } owner ? owner.MatBatchImageLabel
            : mMaterial.IsAlive() ? mMaterial
            : mAtlas.IsAlive() ? mAtlas.spriteMaterial : null;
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
        get => mIsBatchImageAndText && panel is not null ? UIPanel.ShaderBatchImageLabel
            : mMaterial.IsAlive() ? mMaterial.Shader
            : mShader.IsAlive() ? mShader : mShader = KivuShaderLoader.LoadShader(UIShaders.Picture);
        set
        {
            if (ReferenceEquals(value, mShader)) return;
            var isAlone = isAloneInDrawCall && mMaterial is null;
            mShader = value;
            if (isAlone) drawCall!.shader = value;
            else
            {
                mMaterial = null;
                Rejoin();
            }
        }
    }

    [Exposed] public bool isValid => GetAtlasSprite() is not null;
    [Exposed] public override float pixelSize => mAtlas.IsAlive() ? mAtlas.pixelSize : 1f;

    [Exposed]
    public override bool premultipliedAlpha => mAtlas.IsAlive()
        ? mAtlas.premultipliedAlpha
        : material is { } own && own.IsAlive() && own.Shader is { } used && used.Name.Contains("Premultiplied", StringComparison.Ordinal);

    [Exposed] public override float GetBatchFlag() => 1f;
    [Exposed] public override bool IsBatch() => mIsBatchImageAndText;

    [Exposed]
    public override UISpriteData? GetAtlasSprite()
    {
        if (!mAtlas.IsAlive()) return null;
        if (mSprite is not null) return mSprite;
        if (mSpriteName.Length > 0) return mSprite = mAtlas.GetSprite(mSpriteName);
        if (mAtlas.spriteList.Count == 0) return null;
        mSprite = mAtlas.spriteList[0];
        mSpriteName = mSprite.name;
        return mSprite;
    }

    /// <summary>Accepts both names and does nothing.</summary>
    [Exposed] public void SetMainTextureByAtlasAndSprite(string atlasName, string spriteName) { }

    [Exposed] public void SetColor(float r, float g, float b, float a) => color = new(r, g, b, a);
    [Exposed] public void SetGradientTop(float r, float g, float b, float a) => gradientTop = new(r, g, b, a);
    [Exposed] public void SetGradientBottom(float r, float g, float b, float a) => gradientBottom = new(r, g, b, a);

    public override void OnFill(List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        if (!mAtlas.IsAlive() || GetAtlasSprite() is not null) base.OnFill(verts, uvs, cols);
    }

    protected override void OnInit()
    {
        isSleeping = false;
        if (isTextureSet || isAtlasSet) UIImageResMgr.Instance?.Forget(this);
        base.OnInit();
    }

    /// <summary>The atlas may have changed as well: the picture is looked up again.</summary>
    protected override void OnUpdate()
    {
        if (isChanged) mSprite = null;
    }

    protected override void OnDestroyed()
    {
        ReleaseTexture();
        ReleaseAtlas();
        mTexture = null;
        mAtlas = null;
        base.OnDestroyed();
    }

    bool isAloneInDrawCall => drawCall is { widgetCount: 1 };

    void Rejoin()
    {
        RemoveFromPanel();
        CreatePanel();
    }

    /// <summary>True only for an asset that is counted at all.</summary>
    bool Hold(EngineObject? asset)
    {
        if (!App.IsPlaying || !asset.IsAlive() || !ResourcesMgr.Instance.AddRef(asset)) return false;
        if (isSleeping) UIImageResMgr.Instance?.Remember(this, asset);
        return true;
    }

    void ReleaseTexture() => Release(ref isTextureSet, mTexture);
    void ReleaseAtlas() => Release(ref isAtlasSet, mAtlas.IsAlive() ? mAtlas.Object : null);

    void Release(ref bool isSet, EngineObject? asset)
    {
        if (!isSet) return;
        isSet = false;
        if (asset.IsAlive()) ResourcesMgr.Instance.Unload(asset);
        if (isSleeping) UIImageResMgr.Instance?.Forget(this);
    }
}
