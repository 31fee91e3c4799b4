namespace Trelm.Engine;

/// <summary>Work that is spread over several frames (a coroutine). Its first step runs inside the call that starts it.</summary>
public sealed class Routine
{
    static readonly List<Routine> running = [];

    readonly IEnumerator<Wait> steps;
    Wait wait;
    float dueTime;
    int lastStepFrame = -1;

    static Routine()
    {
        GameLoop.Add(FramePhase.Routines, static () => Advance(endOfFrame: false));
        GameLoop.Add(FramePhase.EndOfFrame, static () => Advance(endOfFrame: true));
        App.RunEnded += static () =>
        {
            foreach (var routine in running) routine.Stop();
            running.Clear();
        };
    }

    internal Routine(IEnumerator<Wait> steps) => this.steps = steps;

    public bool IsDone { get; private set; }

    /// <summary>Starts a routine that does not belong to a component. Components start their own routines.</summary>
    public static Routine Start(IEnumerator<Wait> steps)
    {
        var routine = new Routine(steps);
        routine.Begin();
        return routine;
    }

    internal void Begin()
    {
        MainThread.Check("Run");
        Step();
        if (!IsDone) running.Add(this);
    }

    /// <summary>Ends the routine without running its remaining steps. A routine may also call this for itself.</summary>
    public void Stop() => IsDone = true;

    static void Advance(bool endOfFrame)
    {
        // Leave out routines that are started during this loop, because they have already run their first step.
        var count = running.Count;
        for (var i = 0; i < count; i++)
        {
            var routine = running[i];
            var waitsForEndOfFrame = routine.wait.Reason == Wait.Kind.EndOfFrame;
            if (!routine.IsDone && waitsForEndOfFrame == endOfFrame) routine.Step();
        }
        running.RemoveAll(static routine => routine.IsDone);
    }

    bool IsDue => wait.Reason switch
    {
        Wait.Kind.Frame => Clock.Frame != lastStepFrame,
        Wait.Kind.Seconds => Clock.Frame != lastStepFrame && Clock.GameTime >= dueTime,
        Wait.Kind.Operation => ((AsyncOperation)wait.Target!).IsDone,
        Wait.Kind.Routine => ((Routine)wait.Target!).IsDone,
        Wait.Kind.Until => ((Func<bool>)wait.Target!)(),
        _ => true,
    };

    void Step()
    {
        try
        {
            if (!IsDue) return;
            if (!steps.MoveNext())
            {
                IsDone = true;
                return;
            }
            wait = steps.Current;
            dueTime = Clock.GameTime + wait.Duration;
            lastStepFrame = Clock.Frame;
        }
        catch (Exception exception)
        {
            IsDone = true;
            Log.Exception(exception);
        }
    }
}
