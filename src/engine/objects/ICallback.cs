namespace Trelm.Engine;

/// <summary>
/// One of the callbacks that components get in every frame, such as OnFrame. Used as a type argument of <see cref="CallList{T}"/>.
/// </summary>
interface ICallback
{
    /// <summary>Calls this callback of a component.</summary>
    static abstract void Call(Component component);

    /// <summary>Returns the field in which a component stores its index in the list of this callback, or -1 outside of the list.</summary>
    static abstract ref int Slot(Component component);
}
