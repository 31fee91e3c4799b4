namespace Trelm.UI;

/// <summary>Moments in an object's life at which a sound may begin or end.</summary>
public enum EmitterGameEvent
{
    None, ObjectStart, ObjectDestroy, TriggerEnter, TriggerExit, TriggerEnter2D, TriggerExit2D, CollisionEnter, CollisionExit, CollisionEnter2D, CollisionExit2D,
    ObjectEnable, ObjectDisable,
}
