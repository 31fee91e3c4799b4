namespace Trelm.UI;

/// <summary>What one side of a rectangle holds on to; without a target the side is free.</summary>
public sealed class SideAnchor
{
    public Transform? target;

    /// <summary>0 to 1 along the target's side: from left to right or from bottom to top.</summary>
    public float relative;

    /// <summary>Added to that place, in pixels of the UI.</summary>
    public int absolute;

    /// <summary>On a camera: keeps clear of the screen's notch.</summary>
    public bool bSafeArea;

    public void Set(Transform? target, float relative, int absolute)
    {
        this.target = target;
        this.relative = relative;
        this.absolute = absolute;
    }
}
