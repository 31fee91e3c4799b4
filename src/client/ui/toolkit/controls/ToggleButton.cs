namespace Trelm.UI;

/// <summary>A button that is on or off. Only one toggle of a group is on at a time.</summary>
public sealed class ToggleButton : Component, IUIEventFuncRef
{
    /// <summary>All enabled toggles.</summary>
    static readonly List<ToggleButton> all = [];

    [Serialised("value")] bool mValue;

    /// <summary>Number of the group, or 0 for none.</summary>
    public int group;

    /// <summary>The widget that is visible while the toggle is on.</summary>
    public Widget? checkMark;
    public EventList onChange = new();

    /// <summary>Called after each click, even if the click has not changed the value.</summary>
    [NonSerialized] public Action? onClick;

    [Exposed] public List<EventFuncId>? EventFuncIds { get; set; }
    [Exposed] public Action<int>? DisposeFunc { get; set; }

    /// <summary>True when the toggle is on. Switching it on switches the other toggles of its group off.</summary>
    [Exposed]
    public bool value
    {
        get => mValue;
        set
        {
            if (mValue == value) return;
            mValue = value;
            if (value && group != 0) SwitchOthersOff();
            Show();
            onChange.Invoke();
        }
    }

    protected override void OnEnabled()
    {
        all.Add(this);
        Show();
    }

    protected override void OnDisabled() => all.Remove(this);
    protected override void OnRelease() => this.DisposeAllEventFuncRef();

    void OnClick()
    {
        // In a group, one toggle has to stay on, so a click does not switch it off.
        if (!mValue || group == 0) value = !mValue;
        onClick?.Invoke();
    }

    /// <summary>Switches off the other toggles of the group.</summary>
    void SwitchOthersOff()
    {
        var others = new List<ToggleButton>(all);
        // The list contains only enabled toggles. Search the panel as well, to find hidden toggles of the group.
        Object.GetAbove<WidgetPanel>()?.Object.GetAllBelow(others, includeInactive: true);
        foreach (var other in others)
            if (other != this && other.group == group) other.value = false;
    }

    void Show()
    {
        if (checkMark.IsAlive()) checkMark.alpha = mValue ? 1f : 0f;
    }
}
