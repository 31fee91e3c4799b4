namespace Trelm.UI;

/// <summary>Widgets that fade together while the camera moves between two heights.</summary>
[Exposed]
public sealed class CameraZoomScaleAlphaParam
{
    /// <summary>Heights of the camera between which the widgets fade out. They are invisible when the camera is higher.</summary>
    public float alphaRangeMin, alphaRangeMax;

    public Widget[]? widgetList;
}
