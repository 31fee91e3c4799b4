namespace Trelm.Scripts;

/// <summary>Tells apart the delegates behind which a script function stands: they end with the scripts that made them.</summary>
static class ScriptDelegates
{
    /// <summary>What is left of an event's handlers once their scripts have closed.</summary>
    public static T? WithoutDead<T>(T? handlers) where T : Delegate
    {
        foreach (var handler in handlers?.GetInvocationList() ?? [])
            if (handler.Target is LuaFunction { IsAlive: false }) handlers = (T?)Delegate.Remove(handlers, handler);
        return handlers;
    }
}
