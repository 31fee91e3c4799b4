namespace Trelm.UI;

/// <summary>One picture of an atlas. It holds no reference on the atlas: see the image widget for pictures that scripts load.</summary>
public sealed class AtlasPicture : Picture
{
    [Serialised("atlas")] PictureAtlas? mAtlas;
    [Serialised("spriteName")] string mSpriteName = "";

    public PictureAtlas? atlas
    {
        get => mAtlas;
        set
        {
            if (ReferenceEquals(mAtlas, value)) return;
            mAtlas = value;
            LeavePanel();
            JoinPanel();
        }
    }

    [Exposed] public string spriteName { get => mSpriteName; set => Change(ref mSpriteName, value); }

    public override Material? material => mAtlas is { } atlas && atlas.IsAlive() ? atlas.atlasMaterial : null;
    public override float pixelSize => mAtlas is { } atlas && atlas.IsAlive() ? atlas.pixelSize : 1f;
    public override bool premultipliedAlpha => mAtlas is { premultipliedAlpha: true };

    public override AtlasEntry? GetAtlasSprite() => mAtlas is { } atlas && atlas.IsAlive() ? atlas.GetSprite(mSpriteName) : null;

    public override void OnFill(List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        if (GetAtlasSprite() is not null) base.OnFill(verts, uvs, cols);
    }
}
