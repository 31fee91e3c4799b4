namespace Trelm.Battle;

/// <summary>Shows a single picture from a texture that contains several, in rows and columns.</summary>
public sealed class TextureSheet : Component
{
    static readonly PropertyBlock s_matPropBlock = new();

    /// <summary>Number of columns and rows in the texture.</summary>
    public Int2 tiles = new(1, 1);

    /// <summary>Index of the picture, counted from the left in each row and from the top row down.</summary>
    public int frame;

    protected override void OnCreated()
    {
        s_matPropBlock.SetVector(FX_Const.PropID_MainTexST, FlipBook.Place(tiles.X, tiles.Y, frame));
        Get<MeshRenderer>()?.SetBlock(s_matPropBlock);
    }
}
