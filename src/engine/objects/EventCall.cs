namespace Trelm.Engine;

/// <summary>
/// An entry of an <see cref="EventList"/>: a method of a component that is called with these arguments, which are given as text.
/// </summary>
public sealed class EventCall
{
    public Component? Target;
    public string Method = "";
    public List<string> Arguments = [];
}
