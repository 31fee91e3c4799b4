namespace Trelm.Engine;

/// <summary>
/// Calls the global script functions Update(delta, unscaledDelta) and LateUpdate() in every frame, and FixedUpdate(step) in every fixed
/// step. Functions that the scripts don't define are skipped. Also lets Lua collect some garbage in every frame.
/// </summary>
public sealed class LuaLooper : Component
{
    LuaState? state;
    LuaFunction? update, fixedUpdate, lateUpdate;

    /// <summary>Starts to call the global functions Update, FixedUpdate and LateUpdate of this Lua state.</summary>
    public void Begin(LuaState lua)
    {
        state = lua;
        update = lua.Globals.GetFunction("Update");
        fixedUpdate = lua.Globals.GetFunction("FixedUpdate");
        lateUpdate = lua.Globals.GetFunction("LateUpdate");
    }

    /// <summary>Stops calling the script functions. This has to happen before the Lua state closes.</summary>
    public void Stop()
    {
        state = null;
        update?.Dispose();
        fixedUpdate?.Dispose();
        lateUpdate?.Dispose();
        update = fixedUpdate = lateUpdate = null;
    }

    protected internal override void OnFrame() => update?.Call(Clock.Delta, Clock.UnscaledDelta);

    protected internal override void OnFixedStep() => fixedUpdate?.Call(Clock.FixedStep);

    protected internal override void OnLateFrame()
    {
        try { lateUpdate?.Call(); }
        finally { state?.Garbage.Step(); }
    }

    protected internal override void OnDestroyed() => Stop();
}
