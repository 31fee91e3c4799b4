namespace Trelm.Engine;

/// <summary>One entry of an event list: which method of which component to call, with arguments as texts.</summary>
public sealed class EventCall
{
    public Component? Target;
    public string Method = "";
    public List<string> Arguments = [];
}
