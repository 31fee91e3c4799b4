namespace Trelm.UI;

/// <summary>
/// Anchors one side of a rectangle to another object. Without a target the side is free. Changes take effect before the next frame is
/// drawn.
/// </summary>
public sealed class SideAnchor
{
    /// <summary>The rectangle to which this side belongs, or null before it was enabled for the first time.</summary>
    internal AnchoredRect? owner;

    /// <summary>The cached value of <see cref="rect"/>.</summary>
    AnchoredRect? cachedRect;

    /// <summary>The object that the side follows: a widget, a panel, a camera or a plain object, which counts as a point.</summary>
    [Serialised]
    public Transform? target
    {
        get;
        set
        {
            field = value;
            cachedRect = null;
            owner?.RefreshAnchors();
        }
    }

    /// <summary>Position on the target: 0 is its left or bottom side, and 1 its right or top side.</summary>
    [Serialised] public float relative { get; set => Change(ref field, value); }

    /// <summary>Offset from the relative position, in UI units.</summary>
    [Serialised] public int absolute { get; set => Change(ref field, value); }

    /// <summary>Keeps this side clear of the notch. It has an effect only if the target is a camera or fills the screen.</summary>
    [Serialised] public bool bSafeArea { get; set => Change(ref field, value); }

    /// <summary>The widget or panel of the target, or null if it has neither.</summary>
    internal AnchoredRect? rect
    {
        get
        {
            if (!cachedRect.IsAlive()) cachedRect = target == null ? null : AnchoredRect.Of(target!);
            return cachedRect;
        }
    }

    /// <summary>Sets the target and the position on it. The notch setting stays as it is.</summary>
    public void Set(Transform? target, float relative, int absolute)
    {
        this.target = target;
        this.relative = relative;
        this.absolute = absolute;
    }

    void Change<T>(ref T field, T value)
    {
        field = value;
        owner?.RefreshAnchors();
    }
}
