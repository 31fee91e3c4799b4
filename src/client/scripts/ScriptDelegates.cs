namespace Trelm.Scripts;

/// <summary>Removes script functions from events after their scripts have closed.</summary>
static class ScriptDelegates
{
    /// <summary>Returns the handlers of an event without those whose scripts have closed.</summary>
    public static T? WithoutClosedScripts<T>(T? handlers) where T : Delegate
    {
        foreach (var handler in handlers?.GetInvocationList() ?? [])
            if (handler.Target is LuaFunction { IsAlive: false }) handlers = (T?)Delegate.Remove(handlers, handler);
        return handlers;
    }
}
