namespace Trelm.Engine;

/// <summary>An entry of an <see cref="EventList"/>: the method of a component to call, and its arguments as text.</summary>
public sealed class EventCall
{
    public Component? Target;
    public string Method = "";
    public List<string> Arguments = [];
}
