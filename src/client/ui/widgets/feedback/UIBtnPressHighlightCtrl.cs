namespace Trelm.UI;

/// <summary>Shows another picture while a button is pressed.</summary>
public sealed class UIBtnPressHighlightCtrl : PressResponse
{
    public UIImage? targetPic;
    public string pressPicName = "", normalPicName = "";

    protected override void OnPressed(GameObject target, bool pressed)
    {
        if (targetPic.IsAlive()) targetPic.spriteName = pressed ? pressPicName : normalPicName;
    }
}
