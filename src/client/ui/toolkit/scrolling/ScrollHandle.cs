namespace Trelm.UI;

/// <summary>Passes touches of its object on to a scroll area: the one that is set, or else the nearest one above.</summary>
public sealed class ScrollHandle : Component
{
    /// <summary>The scroll area to move, or null for the nearest one above.</summary>
    public ScrollArea? scrollArea;

    /// <summary>The nearest scroll area above, once it was searched.</summary>
    ScrollArea? nearestArea;

    ScrollArea? Target
    {
        get
        {
            if (scrollArea.IsAlive()) return scrollArea;
            if (!nearestArea.IsAlive()) nearestArea = Object.GetAbove<ScrollArea>();
            return nearestArea;
        }
    }

    /// <summary>Searches the scroll area again at the next touch, because a reused list cell can be moved to another list.</summary>
    protected override void OnParentChanged() => nearestArea = null;

    void OnPress(bool pressed) => Target?.Press(pressed);
    void OnDrag(Vector2 delta) => Target?.Drag(delta);
    void OnScroll(float notches) => Target?.Scroll(notches);
}
