namespace Trelm.Engine;

/// <summary>Work that is spread over several frames (a coroutine). Its first step runs inside the call that starts it.</summary>
public sealed class Routine
{
    static readonly List<Routine> running = [];

    readonly IEnumerator<Wait> steps;
    Wait wait;
    float due;
    int steppedIn = -1;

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
        var end = running.Count;
        for (var i = 0; i < end; i++)
        {
            var routine = running[i];
            if (!routine.IsDone && routine.wait.Reason == Wait.Kind.EndOfFrame == endOfFrame) routine.Step();
        }
        running.RemoveAll(static routine => routine.IsDone);
    }

    bool IsDue => wait.Reason switch
    {
        Wait.Kind.Frame => Clock.Frame != steppedIn,
        Wait.Kind.Seconds => Clock.Frame != steppedIn && Clock.GameTime >= due,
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
            if (!steps.MoveNext()) IsDone = true;
            else
            {
                wait = steps.Current;
                due = Clock.GameTime + wait.Duration;
                steppedIn = Clock.Frame;
            }
        }
        catch (Exception exception)
        {
            IsDone = true;
            Log.Exception(exception);
        }
    }
}
