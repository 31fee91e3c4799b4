namespace Trelm.UI;

/// <summary>A table in which designers note a sound for each sprite of an atlas. The client does not use it.</summary>
public sealed class Sprite2SFXInfo : Component
{
    /// <summary>A sprite of an atlas, and the path of its sound event.</summary>
    public sealed class aNode
    {
        public string atlas = "", uiSprite = "", uiSFXEvtPath = "";
    }

    public List<aNode> list = [];
}
