namespace Trelm.Engine;

/// <summary>
/// Gives the scripts their beats: calls the global functions Update(delta, unscaledDelta), FixedUpdate(step) and LateUpdate(), where there are any,
/// and tidies up after them a little in each frame.
/// </summary>
public sealed class LuaLooper : Component
{
    LuaState? state;
    LuaFunction? update, fixedUpdate, lateUpdate;

    /// <summary>Starts the beats.</summary>
    public void Begin(LuaState lua)
    {
        state = lua;
        update = lua.Globals.GetFunction("Update");
        fixedUpdate = lua.Globals.GetFunction("FixedUpdate");
        lateUpdate = lua.Globals.GetFunction("LateUpdate");
    }

    /// <summary>Ends the beats, before the state closes.</summary>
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
