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
        for (int i = 0, left = waiting.Count; left > 0 && i < waiting.Count; left--)
        {
            var (owner, due, action) = waiting[i];
            if (!owner.IsDestroyed && due > Clock.GameTime)
            {
                i++;
                continue;
            }
            waiting.RemoveAt(i);
            if (owner.IsDestroyed) continue;
            try { action(); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }
}
