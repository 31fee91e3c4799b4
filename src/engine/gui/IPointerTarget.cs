namespace Trelm.Engine;

/// <summary>
/// A component that receives the pointer events of its object. Without such a component, an object gets these events as calls of methods
/// with certain names instead.
/// </summary>
public interface IPointerTarget
{
    /// <summary>Called when the pointer does something to the object of this component.</summary>
    void OnPointer(PointerMoment moment, in PointerEvent data);

    /// <summary>Sends a pointer event to all enabled components of an object that implement this interface.</summary>
    /// <param name="position">Position of the pointer in pixels from the bottom left.</param>
    /// <returns>True when the object has such a component, even a disabled one.</returns>
    public static bool Notify(GameObject target, PointerMoment moment, Vector2 position)
    {
        var hasTarget = false;
        foreach (var component in target.Components)
        {
            if (component is not IPointerTarget listener) continue;
            hasTarget = true;
            // An earlier listener may have destroyed or disabled this component.
            if (component.IsDestroyed || !component.Enabled) continue;
            try { listener.OnPointer(moment, new(target, position)); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        return hasTarget;
    }
}
