namespace Trelm.UI;

/// <summary>Hears of presses through the event listener of its object, beside everybody else who does.</summary>
public abstract class PressResponse : Component
{
    protected override void OnStarted()
    {
        if (Get<UIEventListener>() is { } listener) listener.onPress += OnPressed;
    }

    protected override void OnDestroyed()
    {
        if (Get<UIEventListener>() is { } listener) listener.onPress -= OnPressed;
    }

    protected abstract void OnPressed(GameObject target, bool pressed);
}
