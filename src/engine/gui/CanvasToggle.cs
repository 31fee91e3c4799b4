namespace Trelm.Engine;

/// <summary>A switch that a click on its object turns on or off.</summary>
public sealed class CanvasToggle : Component, IPointerTarget
{
    /// <summary>Called after each change, whether by a click or by code.</summary>
    public EventList Changed = new();

    [Serialised("isOn")] bool isOn;

    public bool IsOn
    {
        get => isOn;
        set
        {
            if (isOn == value) return;
            isOn = value;
            Changed.Invoke();
        }
    }

    void IPointerTarget.OnPointer(PointerMoment moment, in PointerEvent data)
    {
        if (moment == PointerMoment.Click) IsOn = !isOn;
    }
}
