namespace Trelm.UI;

/// <summary>Calls a separate handler for each kind of pointer event on its object.</summary>
public sealed class EventTriggerListener : Component, IPointerTarget
{
    /// <summary>Handles a touch or a movement of the pointer.</summary>
    public delegate void PointerEventDataDelegate(PointerEvent data);

    /// <summary>Handles the selection of the object.</summary>
    public delegate void BaseEventDataDelegate(PointerEvent data);

    [NonSerialized] public PointerEventDataDelegate? OnClick, OnDown, OnEnter, OnExit, OnUp;

    /// <summary>Called when the object is selected.</summary>
    [NonSerialized] public BaseEventDataDelegate? OnGetSelect;

    /// <summary>Called in every frame while the object stays selected.</summary>
    [NonSerialized] public BaseEventDataDelegate? OnGetUpdateSelect;

    /// <summary>Calls the handler for this kind of event, if there is one.</summary>
    void IPointerTarget.OnPointer(PointerMoment moment, in PointerEvent data)
    {
        switch (moment)
        {
            case PointerMoment.Click: OnClick?.Invoke(data); break;
            case PointerMoment.Down: OnDown?.Invoke(data); break;
            case PointerMoment.Enter: OnEnter?.Invoke(data); break;
            case PointerMoment.Exit: OnExit?.Invoke(data); break;
            case PointerMoment.Up: OnUp?.Invoke(data); break;
            case PointerMoment.Select: OnGetSelect?.Invoke(data); break;
            case PointerMoment.StaySelected: OnGetUpdateSelect?.Invoke(data); break;
        }
    }
}
