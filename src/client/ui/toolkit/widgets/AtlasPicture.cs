using System.Diagnostics.CodeAnalysis;

namespace Trelm.UI;

/// <summary>Shows one picture of an atlas. It does not keep the atlas loaded, unlike <see cref="UIImage"/>, which scripts use.</summary>
public class AtlasPicture : Picture
{
    [Serialised("atlas")] protected PictureAtlas? mAtlas;
    [Serialised("spriteName")] protected string mSpriteName = "";

    /// <summary>The entry of the picture in the atlas, or null until it is searched again.</summary>
    AtlasEntry? mSprite;

    /// <summary>The atlas that contains the picture. Setting it selects its first picture, unless one is selected already.</summary>
    [Exposed]
    public virtual PictureAtlas? atlas
    {
        get => mAtlas;
        set
        {
            if (ReferenceEquals(value, mAtlas)) return;
            mAtlas = value;
            mSprite = null;
            if (mSpriteName.Length == 0 && value.IsAlive() && value.entries.Count > 0) mSpriteName = value.entries[0].name;
            RejoinPanel();
        }
    }

    [Exposed, AllowNull]
    public string spriteName
    {
        get => mSpriteName;
        set
        {
            value ??= "";
            if (value == mSpriteName) return;
            mSpriteName = value;
            mSprite = null;
            FillAgain();
        }
    }

    public override Material? material => mAtlas.IsAlive() ? mAtlas.atlasMaterial : null;
    [Exposed] public override float pixelSize => mAtlas.IsAlive() ? mAtlas.pixelSize : 1f;
    public override bool premultipliedAlpha => mAtlas.IsAlive() && mAtlas.premultipliedAlpha;

    /// <summary>
    /// Returns the shown picture, or null if the atlas does not have it. If no picture is selected, the first one of the atlas becomes the
    /// selected one.
    /// </summary>
    [Exposed]
    public override AtlasEntry? GetAtlasSprite()
    {
        if (!mAtlas.IsAlive()) return null;
        if (mSprite is not null) return mSprite;
        if (mSpriteName.Length > 0)
        {
            mSprite = mAtlas.GetSprite(mSpriteName);
            return mSprite;
        }
        // No picture is selected, so select the first one of the atlas.
        if (mAtlas.entries.Count == 0) return null;
        mSprite = mAtlas.entries[0];
        mSpriteName = mSprite.name;
        return mSprite;
    }

    public override void OnFill(List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        // If the atlas does not have the picture, draw nothing. The base class would draw the whole atlas texture.
        if (!mAtlas.IsAlive() || GetAtlasSprite() is not null) base.OnFill(verts, uvs, cols);
    }

    /// <summary>
    /// If the quads are about to be filled again, forgets the picture that was found in the atlas. It is then searched again, because the
    /// atlas may have changed.
    /// </summary>
    protected override void OnUpdate()
    {
        if (isChanged) mSprite = null;
    }
}
