namespace Trelm.Engine;

/// <summary>A component that hears what the pointer does to its object. It hears this way only, not by the names of its methods.</summary>
public interface IPointerTarget
{
    void OnPointer(PointerMoment moment, in PointerEvent data);

    /// <returns>False for an object without such a component.</returns>
    public static bool Tell(GameObject target, PointerMoment moment, Vector2 position)
    {
        var told = false;
        foreach (var component in target.Components)
        {
            if (component is not IPointerTarget listener) continue;
            told = true;
            // any of these calls may end other components, or the object
            if (component.IsDestroyed || !component.Enabled) continue;
            try { listener.OnPointer(moment, new(target, position)); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        return told;
    }
}
