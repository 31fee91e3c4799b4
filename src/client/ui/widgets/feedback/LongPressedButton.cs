namespace Trelm.UI;

/// <summary>Clicks its button again and again while it is held, faster and faster.</summary>
public sealed class LongPressedButton : Component
{
    /// <summary>Seconds until the first further click, and at least between two.</summary>
    public float InitialThreshold = 0.3f, MiniumThreshold = 0.01f;

    public float growthFactor = 1f;

    UIEventListener? eventListener;
    float timer, threshold;
    bool isPressed;

    public void PressUpdate(GameObject go, bool pressed)
    {
        isPressed = pressed;
        if (pressed) (timer, threshold) = (Clock.GameTime, InitialThreshold);
    }

    protected override void OnCreated() => eventListener = UIEventListener.Get(Object);

    protected override void OnEnabled() => eventListener!.onPress += PressUpdate;

    protected override void OnDisabled()
    {
        eventListener!.onPress -= PressUpdate;
        isPressed = false;
    }

    protected override void OnAppFocus(bool focused) => isPressed = false;
    protected override void OnAppPause(bool paused) => isPressed = false;

    protected override void OnFrame()
    {
        // a click may switch its button off, when there is no more to buy for example
        if (!isPressed || Get<PushButton>() is { Enabled: false } || Clock.GameTime - timer <= threshold) return;
        timer = Clock.GameTime;
        eventListener!.onClick?.Invoke(Object);
        threshold = MathF.Max(MiniumThreshold, threshold * (growthFactor - threshold));
    }
}
