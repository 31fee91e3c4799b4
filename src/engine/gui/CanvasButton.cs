namespace Trelm.Engine;

/// <summary>Tells its listeners of clicks on its object.</summary>
public sealed class CanvasButton : Component, IPointerTarget
{
    public EventList Clicked = new();

    void IPointerTarget.OnPointer(PointerMoment moment, in PointerEvent data)
    {
        if (moment == PointerMoment.Click) Clicked.Invoke();
    }
}
