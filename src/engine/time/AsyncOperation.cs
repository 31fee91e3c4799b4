using System.Diagnostics;

namespace Trelm.Engine;

/// <summary>
/// Work that ends in a later frame. Its handlers run between two frames in the order in which they were added, and never inside the call
/// that starts the work or adds a handler.
/// </summary>
public abstract class AsyncOperation
{
    /// <summary>Number of handlers that run between two checks whether <see cref="TimePerFrame"/> is used up.</summary>
    const int BatchSize = 64;

    /// <summary>
    /// Milliseconds that handlers may take in each frame. The rest waits for the next frame, so that no frame takes long because of
    /// thousands of handlers.
    /// </summary>
    const double TimePerFrame = 2.0;

    /// <summary>The handlers of operations that are done, in the order in which they have to run.</summary>
    static readonly Queue<(AsyncOperation Operation, Action<AsyncOperation> Handler)> dueHandlers = new();

    /// <summary>The handlers of this operation while it is not done, or null when there are none.</summary>
    List<Action<AsyncOperation>>? handlers;

    static AsyncOperation() => App.RunEnded += dueHandlers.Clear;

    public bool IsDone { get; private set; }

    /// <summary>Share of the work that is done, from 0 to 1.</summary>
    public virtual float Progress => IsDone ? 1f : 0f;

    /// <summary>Raised between two frames when the operation is done, also for handlers that are added later.</summary>
    public event Action<AsyncOperation> Completed
    {
        add
        {
            if (IsDone) dueHandlers.Enqueue((this, value));
            else (handlers ??= []).Add(value);
        }
        remove => handlers?.Remove(value);
    }

    /// <summary>Marks the operation as done, so that its handlers run soon. Call it on the main thread.</summary>
    protected void Finish()
    {
        if (IsDone) return;
        IsDone = true;
        if (handlers is null) return;
        foreach (var handler in handlers) dueHandlers.Enqueue((this, handler));
        handlers = null;
    }

    /// <summary>Runs the handlers of operations that are done, until the time for this frame is over.</summary>
    internal static void RunCompletions()
    {
        var start = Stopwatch.GetTimestamp();
        var count = dueHandlers.Count;
        for (var i = 0; i < count; i++)
        {
            // PERF: Most handlers are very short, so do not read the time after each of them.
            var isBatchDone = i > 0 && i % BatchSize == 0;
            if (isBatchDone && Stopwatch.GetElapsedTime(start).TotalMilliseconds >= TimePerFrame) break;
            var (operation, handler) = dueHandlers.Dequeue();
            try { handler(operation); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }
}
