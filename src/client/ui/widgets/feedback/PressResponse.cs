namespace Trelm.UI;

/// <summary>
/// Base class of components that react when their object is pressed or released. The <see cref="UIEventListener"/> of the object reports
/// these events.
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

    /// <summary>Called when a finger has touched the object (true) or has left the screen again (false).</summary>
    protected abstract void OnPressed(GameObject target, bool pressed);
}
