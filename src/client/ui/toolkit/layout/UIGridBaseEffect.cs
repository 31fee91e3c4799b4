namespace Trelm.UI;

/// <summary>Base class of animations with which the cells of a grid appear.</summary>
public abstract class UIGridBaseEffect : Component
{
    /// <summary>True to leave inactive children out of the animation that starts when the grid is enabled. They stay inactive.</summary>
    public bool hideInactive;

    /// <summary>Starts the animation. The children are at their final positions when this is called.</summary>
    public virtual void DoGridEffect(List<Transform> list) { }

    /// <summary>Stops the animation and shows all children.</summary>
    /// <param name="reposition">True to also move the children back to their final positions.</param>
    public virtual void DoReset(bool reposition) { }

    protected override void OnEnabled()
    {
        var list = new List<Transform>();
        foreach (var child in Transform.Children)
            if (!hideInactive || child.Object.ActiveSelf) list.Add(child);
        DoGridEffect(list);
    }

    protected override void OnDisabled() => DoReset(reposition: true);
}
