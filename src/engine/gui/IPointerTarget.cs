namespace Trelm.Engine;

/// <summary>
/// A component that is told what the pointer does to its object. These events reach it only in this way, and not also as calls of methods
/// by their names.
/// </summary>
public interface IPointerTarget
{
    void OnPointer(PointerMoment moment, in PointerEvent data);

    /// <returns>True when the object has such a component.</returns>
    public static bool Tell(GameObject target, PointerMoment moment, Vector2 position)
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
