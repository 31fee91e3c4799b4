namespace Trelm.UI;

/// <summary>What one side of a rectangle holds on to; without a target the side is free. Changes show with the next frame.</summary>
public sealed class SideAnchor
{
    internal AnchoredRect? owner;
    AnchoredRect? found;

    [Serialised]
    public Transform? target
    {
        get;
        set
        {
            field = value;
            found = null;
            owner?.RefreshAnchors();
        }
    }

    /// <summary>0 to 1 along the target's side: from left to right or from bottom to top.</summary>
    [Serialised] public float relative { get; set => Change(ref field, value); }

    /// <summary>Added to that place, in pixels of the UI.</summary>
    [Serialised] public int absolute { get; set => Change(ref field, value); }

    /// <summary>On what fills the screen: keeps clear of its notch.</summary>
    [Serialised] public bool bSafeArea { get; set => Change(ref field, value); }

    /// <summary>The target's rectangle, if it has one.</summary>
    internal AnchoredRect? rect => found.IsAlive() ? found : target == null ? null : found = AnchoredRect.Of(target!);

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
