namespace Trelm.UI;

/// <summary>How one kind of number looks and moves; the curves go over the seconds since it came.</summary>
public sealed class UIDamageNumber : Component
{
    public string resId = "";
    public Curve aniPosY = new(), aniAlpha = new(), aniScaleX = new(), aniScaleY = new();
    public float aniTotalTime;
}
