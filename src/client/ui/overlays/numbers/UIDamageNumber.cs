namespace Trelm.UI;

/// <summary>The look and the movement of one kind of damage number. The curves run over the seconds since the number appeared.</summary>
public sealed class UIDamageNumber : Component
{
    /// <summary>Resource id of the template.</summary>
    public string resId = "";

    /// <summary>Height above the start, opacity and scale of the number.</summary>
    public Curve aniPosY = new(), aniAlpha = new(), aniScaleX = new(), aniScaleY = new();

    /// <summary>Seconds after which the number disappears.</summary>
    public float aniTotalTime;
}
