namespace Trelm.UI;

/// <summary>
/// Base of components that react when their object is pressed or released. The object's <see cref="UIEventListener"/> reports these events.
/// </summary>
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
