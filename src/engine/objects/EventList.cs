namespace Trelm.Engine;

/// <summary>What happens on an event: calls set in the template, then handlers added by code.</summary>
public sealed class EventList
{
    public List<EventCall> Calls = [];

    List<Action>? handlers;

    public void Add(Action handler) => (handlers ??= []).Add(handler);

    public void Clear()
    {
        Calls.Clear();
        handlers?.Clear();
    }

    /// <summary>Runs all in order, now. A handler may change the list or destroy its owner.</summary>
    public void Invoke()
    {
        for (var i = 0; i < Calls.Count; i++)
        {
            var call = Calls[i];
            if (call.Target.IsAlive() && call.Method.Length > 0 && !MethodCalls.Call(call.Target, call.Method, call.Arguments))
                Log.Error($"'{call.Target.Name}' has no method {call.Method} with {call.Arguments.Count} arguments in its {call.Target.GetType().Name}.");
        }
        for (var i = 0; i < handlers?.Count; i++) handlers[i]();
    }
}
