namespace Trelm.UI;

/// <summary>Widgets that fade together between two heights of the camera.</summary>
[Exposed]
public sealed class CameraZoomScaleAlphaParam
{
    public float alphaRangeMin, alphaRangeMax;
    public Widget[]? widgetList;
}
