namespace Trelm.Engine;

/// <summary>
/// Draws one piece of a flat picture. Bones can deform the piece, and the sorting order determines which pieces cover others.
/// </summary>
public sealed class SpriteMeshInstance : BoneRenderer
{
    static readonly int mainTexture = ShaderProperty.Id("_MainTex"), color = ShaderProperty.Id("_Color");

    [Serialised]
    public SpriteMesh? SpriteMesh
    {
        // A destroyed object equals null, but operators such as ?. do not know that. So return a real null.
        get => field == null ? null : field;
        set;
    }

    [Serialised] public Color Color { get; set; } = Color.White;

    private protected override Mesh? Geometry => SpriteMesh?.Mesh;

    private protected override void Prepare(Camera? camera)
    {
        base.Prepare(camera);
        values.Set(mainTexture, SpriteMesh?.Texture);
        values.Set(color, (Vector4)Color);
    }
}
