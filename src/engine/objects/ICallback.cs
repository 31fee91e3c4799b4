namespace Trelm.Engine;

/// <summary>
/// A callback of components that is called again and again, such as OnFrame. Used as a type argument of <see cref="CallList{T}"/>.
/// </summary>
interface ICallback
{
    static abstract void Call(Component component);
    /// <summary>The field in which a component stores its index in the list, or -1 when it is in none.</summary>
    static abstract ref int Slot(Component component);
}
