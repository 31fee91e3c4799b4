namespace Trelm.UI;

/// <summary>Is on or off; of those in one group only one is on.</summary>
public sealed class ToggleButton : Component, IUIEventFuncRef
{
    static readonly List<ToggleButton> all = [];

    [Serialised("value")] bool mValue;

    /// <summary>0 belongs to no group.</summary>
    public int group;

    /// <summary>Shown while the toggle is on.</summary>
    public Widget? checkMark;
    public EventList onChange = new();

    [NonSerialized] public Action? onClick;

    [Exposed] public List<EventFuncId>? EventFuncIds { get; set; }
    [Exposed] public Action<int>? DisposeFunc { get; set; }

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
    protected override void OnDestroyed() => this.DisposeAllEventFuncRef();

    void OnClick()
    {
        // one of a group stays on
        if (!mValue || group == 0) value = !mValue;
        onClick?.Invoke();
    }

    void SwitchOthersOff()
    {
        var others = new List<ToggleButton>(all);
        // the same panel may hide some of the group
        Object.GetAbove<WidgetPanel>()?.Object.GetAllBelow(others, includeInactive: true);
        foreach (var other in others)
            if (other != this && other.group == group) other.value = false;
    }

    void Show()
    {
        if (checkMark.IsAlive()) checkMark.alpha = mValue ? 1f : 0f;
    }
}
