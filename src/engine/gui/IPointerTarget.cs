namespace Trelm.Engine;

/// <summary>A component that hears what the pointer does to its object. It hears this way only, not by the names of its methods.</summary>
public interface IPointerTarget
{
    void OnPointer(PointerMoment moment, in PointerEvent data);

    /// <returns>False for an object without such a component.</returns>
    public static bool Tell(GameObject target, PointerMoment moment, Vector2 position)
    {
        var told = false;
        // the object may be gone after any of these calls
        for (var i = 0; target.IsAlive() && i < target.Components.Length; i++)
        {
            if (target.Components[i] is not IPointerTarget listener) continue;
            told = true;
            if (!target.Components[i].Enabled) continue;
            try { listener.OnPointer(moment, new(target, position)); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        return told;
    }
}
