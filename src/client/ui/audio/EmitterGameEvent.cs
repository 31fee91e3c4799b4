namespace Trelm.UI;

/// <summary>Events in the life of an object that can start or stop a sound.</summary>
public enum EmitterGameEvent
{
    None, ObjectStart, ObjectDestroy,
    TriggerEnter, TriggerExit, TriggerEnter2D, TriggerExit2D,
    CollisionEnter, CollisionExit, CollisionEnter2D, CollisionExit2D,
    ObjectEnable, ObjectDisable,
}
