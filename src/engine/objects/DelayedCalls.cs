namespace Trelm.Engine;

/// <summary>
/// Runs the calls that components have delayed with <see cref="Component.After"/>. The calls of a destroyed component are dropped.
/// </summary>
static class DelayedCalls
{
    /// <summary>The calls that have not run yet, with the game time at which they are due.</summary>
    static readonly List<(Component Owner, float Due, Action Action)> waiting = [];

    static DelayedCalls() => GameLoop.Add(FramePhase.DelayedCalls, RunDue);

    public static void Add(Component owner, float seconds, Action action) =>
        waiting.Add((owner, Clock.GameTime + MathF.Max(0f, seconds), action));

    public static void Cancel(Component owner) => waiting.RemoveAll(call => ReferenceEquals(call.Owner, owner));

    /// <summary>Runs the calls whose time has come, and drops those of destroyed components. Called in every frame.</summary>
    static void RunDue()
    {
        var index = 0;
        // Only check the calls that are waiting now. The actions below may add others, which have to wait for the next frame.
        for (var uncheckedCount = waiting.Count; uncheckedCount > 0 && index < waiting.Count; uncheckedCount--)
        {
            var (owner, due, action) = waiting[index];
            var hasToWait = !owner.IsDestroyed && due > Clock.GameTime;
            if (hasToWait)
            {
                index++;
                continue;
            }
            waiting.RemoveAt(index);
            if (owner.IsDestroyed) continue;
            try { action(); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }
}
