namespace Trelm.Engine;

/// <summary>Calls that run after some game time. They are dropped when the component that asked for them is destroyed.</summary>
static class DelayedCalls
{
    static readonly List<(Component Owner, float Due, Action Action)> waiting = [];

    static DelayedCalls() => GameLoop.Add(FramePhase.DelayedCalls, RunDue);

    public static void Add(Component owner, float seconds, Action action) =>
        waiting.Add((owner, Clock.GameTime + MathF.Max(0f, seconds), action));

    public static void Cancel(Component owner) => waiting.RemoveAll(call => ReferenceEquals(call.Owner, owner));

    static void RunDue()
    {
        var index = 0;
        // Only look at the calls that are waiting now. The actions below may add others, which have to wait for the next frame.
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
