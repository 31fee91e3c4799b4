using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>Lets a slider set the width of its widget.</summary>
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
