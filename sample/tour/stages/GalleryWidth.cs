using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>Sets the width of the widget on the same object from a slider.</summary>
sealed class GalleryWidth : Component
{
    public ValueSlider? slider;
    public int narrow, wide;

    protected override void OnStarted()
    {
        slider!.onChange.Add(Follow);
        Follow();
    }

    void Follow() => Get<Widget>()!.width = (int)Maths.Lerp(narrow, wide, slider!.value);
}
