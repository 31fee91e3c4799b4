namespace Trelm.Engine;

/// <summary>
/// Work that is spread over several frames (a coroutine). The work is written as an iterator, and each <see cref="Wait"/> that it yields
/// tells when the next step runs. The first step runs inside the call that starts the routine.
/// </summary>
public sealed class Routine
{
    static readonly List<Routine> running = [];

    readonly IEnumerator<Wait> steps;

    /// <summary>The condition for the next step of the routine.</summary>
    Wait wait;

    /// <summary>Game time of the next step, when the routine waits for a number of seconds.</summary>
    float dueTime;

    /// <summary>Number of the frame in which the last step ran.</summary>
    int lastStepFrame = -1;

    /// <summary>Adds the routines to the two phases of a frame in which they can continue.</summary>
    static Routine()
    {
        GameLoop.Add(FramePhase.Routines, static () => Advance(endOfFrame: false));
        GameLoop.Add(FramePhase.EndOfFrame, static () => Advance(endOfFrame: true));
        // The next run of the game starts without routines.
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

    /// <summary>Runs the first step, and continues the routine in later frames.</summary>
    internal void Begin()
    {
        MainThread.Check("Run");
        Step();
        if (!IsDone) running.Add(this);
    }

    /// <summary>Ends the routine without running its remaining steps. A routine may also call this for itself.</summary>
    public void Stop() => IsDone = true;

    /// <summary>Runs the next step of all routines that no longer wait.</summary>
    /// <param name="endOfFrame">True for the routines that wait for the end of the frame, false for all others.</param>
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

    /// <summary>True when the routine no longer waits.</summary>
    bool IsDue => wait.Reason switch
    {
        Wait.Kind.Frame => Clock.Frame != lastStepFrame,
        Wait.Kind.Seconds => Clock.Frame != lastStepFrame && Clock.GameTime >= dueTime,
        Wait.Kind.Operation => ((AsyncOperation)wait.Target!).IsDone,
        Wait.Kind.Routine => ((Routine)wait.Target!).IsDone,
        Wait.Kind.Until => ((Func<bool>)wait.Target!)(),
        _ => true,
    };

    /// <summary>Runs the next step if it is due. An exception ends the routine.</summary>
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
