using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>Sets the width of the widget on the same object from a slider.</summary>
sealed class GalleryWidth : Component
{
    public ValueSlider? slider;

    /// <summary>Widths of the widget when the slider is at its lowest and at its highest value.</summary>
    public int narrow, wide;

    protected override void OnStarted()
    {
        slider!.onChange.Add(UpdateWidth);
        UpdateWidth();
    }

    void UpdateWidth() => Get<Widget>()!.width = (int)Maths.Lerp(narrow, wide, slider!.value);
}
