namespace Trelm.UI;

/// <summary>Stages the entrance of a grid's children.</summary>
public abstract class UIGridBaseEffect : Component
{
    public bool hideInactive;

    /// <summary>Starts with these children, which stand at their places.</summary>
    public virtual void DoGridEffect(List<Transform> list) { }

    /// <param name="reposition">Also puts children back that the effect has moved.</param>
    public virtual void DoReset(bool reposition) { }

    protected override void OnEnabled()
    {
        var list = new List<Transform>();
        foreach (var child in Transform.Children)
            if (!hideInactive || child.Object.ActiveSelf) list.Add(child);
        DoGridEffect(list);
    }

    protected override void OnDisabled() => DoReset(true);
}
