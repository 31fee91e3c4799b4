namespace Trelm.Engine;

/// <summary>
/// The reactions to an event, such as a click on a button: first the calls that the template of the button lists, then the handlers that
/// code has added.
/// </summary>
public sealed class EventList
{
    /// <summary>The calls that are described in a template. Handlers that code adds are not among them.</summary>
    public List<EventCall> Calls = [];

    /// <summary>The handlers that code has added.</summary>
    List<Action>? handlers;

    public void Add(Action handler) => (handlers ??= []).Add(handler);

    public void Clear()
    {
        Calls.Clear();
        handlers?.Clear();
    }

    /// <summary>
    /// Runs first the calls that the template lists, and then the handlers that code has added. They may change this list, or destroy the
    /// object that the list belongs to.
    /// </summary>
    public void Invoke()
    {
        for (var i = 0; i < Calls.Count; i++)
        {
            var call = Calls[i];
            var target = call.Target;
            if (!target.IsAlive() || call.Method.Length == 0) continue;
            if (MethodCalls.Call(target, call.Method, call.Arguments)) continue;
            var type = target.GetType().Name;
            Log.Error($"'{target.Name}' has no method {call.Method} with {call.Arguments.Count} arguments in its {type}.");
        }
        for (var i = 0; i < handlers?.Count; i++) handlers[i]();
    }
}
