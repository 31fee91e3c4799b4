namespace Trelm.UI;

/// <summary>The look and the movement of one kind of damage number. The curves run over the seconds since the number appeared.</summary>
public sealed class UIDamageNumber : Component
{
    public string resId = "";
    public Curve aniPosY = new(), aniAlpha = new(), aniScaleX = new(), aniScaleY = new();
    public float aniTotalTime;
}
