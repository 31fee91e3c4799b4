namespace Trelm.UI;

/// <summary>Shows another picture while a button is pressed.</summary>
public sealed class UIBtnPressHighlightCtrl : PressResponse
{
    /// <summary>The image whose picture changes.</summary>
    public UIImage? targetPic;

    /// <summary>Names of the pictures while the button is pressed, and while it is not.</summary>
    public string pressPicName = "", normalPicName = "";

    protected override void OnPressed(GameObject target, bool pressed)
    {
        if (targetPic.IsAlive()) targetPic.spriteName = pressed ? pressPicName : normalPicName;
    }
}
