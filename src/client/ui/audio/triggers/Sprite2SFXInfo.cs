namespace Trelm.UI;

/// <summary>A designer's table: how the pictures of atlases sound.</summary>
public sealed class Sprite2SFXInfo : Component
{
    public sealed class aNode
    {
        public string atlas = "", uiSprite = "", uiSFXEvtPath = "";
    }

    public List<aNode> list = [];
}
