namespace Trelm.UI;

/// <summary>Hands drags on its object to a scroll view: the one that is set, or the nearest above.</summary>
public sealed class ScrollHandle : Component
{
    public ScrollArea? scrollArea;

    ScrollArea? found;

    ScrollArea? Target => scrollArea.IsAlive() ? scrollArea : found.IsAlive() ? found : found = Object.GetAbove<ScrollArea>();

    /// <summary>A cell that is used again lies in another list.</summary>
    protected override void OnParentChanged() => found = null;

    void OnPress(bool pressed) => Target?.Press(pressed);
    void OnDrag(Vector2 delta) => Target?.Drag(delta);
    void OnScroll(float notches) => Target?.Scroll(notches);
}
