namespace Trelm.Engine;

/// <summary>One callback that components can have each frame, and the slot in which they remember their place.</summary>
interface ICallback
{
    static abstract void Call(Component component);
    static abstract ref int Slot(Component component);
}
