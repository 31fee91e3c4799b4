namespace Trelm.UI;

/// <summary>A bar whose value the player changes by touching or dragging.</summary>
public sealed class ValueSlider : ValueBar
{
    /// <summary>Called when the finger has left the slider.</summary>
    [NonSerialized] public Action? onDragFinished;

    void OnPress(bool pressed)
    {
        if (pressed) FollowFinger();
        else onDragFinished?.Invoke();
    }

    void OnDrag(Vector2 delta) => FollowFinger();

    /// <summary>Sets the value to the position of the finger on the bar.</summary>
    void FollowFinger()
    {
        if (!fillWidget.IsAlive() || WidgetEvents.activeTouch is not { } touch) return;
        if (!WidgetEvents.TryGetPoint(fillWidget.Transform, touch.pos, out var point)) return;
        var area = fillWidget.localRect;
        var position = isHorizontal ? (point.X - area.X) / area.Width : (point.Y - area.Y) / area.Height;
        value = isInverted ? 1f - position : position;
    }
}
