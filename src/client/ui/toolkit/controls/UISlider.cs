namespace Trelm.UI;

/// <summary>A bar whose value follows the finger.</summary>
public sealed class UISlider : UIProgressBar
{
    [NonSerialized] public Action? onDragFinished;

    void OnPress(bool pressed)
    {
        if (pressed) Follow();
        else onDragFinished?.Invoke();
    }

    void OnDrag(Vector2 delta) => Follow();

    void Follow()
    {
        if (!foregroundWidget.IsAlive() || UICamera.currentTouch is not { } touch || !UICamera.TryGetPoint(foregroundWidget.Transform, touch.pos, out var point)) return;
        var area = foregroundWidget.localRect;
        var share = isHorizontal ? (point.X - area.X) / area.Width : (point.Y - area.Y) / area.Height;
        value = isInverted ? 1f - share : share;
    }
}
