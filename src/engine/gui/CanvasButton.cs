namespace Trelm.Engine;

/// <summary>A button that calls its listeners when its object is clicked.</summary>
public sealed class CanvasButton : Component, IPointerTarget
{
    /// <summary>Called after each click.</summary>
    public EventList Clicked = new();

    void IPointerTarget.OnPointer(PointerMoment moment, in PointerEvent data)
    {
        if (moment == PointerMoment.Click) Clicked.Invoke();
    }
}
