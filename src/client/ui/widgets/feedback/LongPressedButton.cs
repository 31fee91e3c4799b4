namespace Trelm.UI;

/// <summary>Repeats the click of a button while the button is held down, at shorter and shorter intervals.</summary>
public sealed class LongPressedButton : Component
{
    /// <summary>The first interval between two clicks, in seconds.</summary>
    public float InitialThreshold = 0.3f;

    /// <summary>The shortest interval between two clicks, in seconds.</summary>
    public float MiniumThreshold = 0.01f;

    /// <summary>
    /// Each interval is multiplied by this number minus the length of the interval in seconds. With 1, an interval of 0.3 seconds is
    /// followed by one of 0.3 * (1 - 0.3) = 0.21 seconds. With a smaller number, the intervals shrink faster.
    /// </summary>
    public float growthFactor = 1f;

    UIEventListener? eventListener;

    /// <summary>Time of the last click.</summary>
    float timer;

    /// <summary>Interval until the next click, in seconds.</summary>
    float threshold;
    bool isPressed;

    /// <summary>Starts the repetition when the button is pressed, and stops it when the button is released.</summary>
    public void PressUpdate(GameObject go, bool pressed)
    {
        isPressed = pressed;
        if (!pressed) return;
        timer = Clock.GameTime;
        threshold = InitialThreshold;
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

    /// <summary>Clicks the button again when the interval since the last click is over.</summary>
    protected override void OnFrame()
    {
        if (!isPressed) return;
        // A click can disable the button, for example when nothing is left to buy. The clicks then have to stop.
        if (Get<PushButton>() is { Enabled: false }) return;
        if (Clock.GameTime - timer <= threshold) return;
        timer = Clock.GameTime;
        eventListener!.onClick?.Invoke(Object);
        // Long intervals shrink more than short ones. With a growth factor of 1, they are 0.3, 0.21 and then 0.17 seconds long.
        threshold = MathF.Max(MiniumThreshold, threshold * (growthFactor - threshold));
    }
}
