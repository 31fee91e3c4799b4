namespace Trelm.Battle;

/// <summary>Shows one picture of a flip-book texture on its mesh.</summary>
public sealed class TextureSheet : Component
{
    static readonly PropertyBlock s_matPropBlock = new();

    /// <summary>Columns and rows.</summary>
    public Int2 tiles = new(1, 1);
    public int frame;

    protected override void OnCreated()
    {
        s_matPropBlock.SetVector(FX_Const.PropID_MainTexST, FlipBook.Place(tiles.X, tiles.Y, frame));
        Get<MeshRenderer>()?.SetBlock(s_matPropBlock);
    }
}
