using System.Diagnostics;

namespace Trelm.Engine;

/// <summary>
/// Work that ends in a later frame. Its handlers run between two frames in the order in which they were added, and never inside the call
/// that starts the work or adds a handler.
/// </summary>
public abstract class AsyncOperation
{
    /// <summary>Thousands of handlers that are due at once are shared out over frames: after a batch the rest waits, if so many milliseconds are over.</summary>
    const int Batch = 64;
    const double Slice = 2.0;

    static readonly Queue<(AsyncOperation Operation, Action<AsyncOperation> Handler)> due = new();

    List<Action<AsyncOperation>>? handlers;

    static AsyncOperation() => App.RunEnded += due.Clear;

    public bool IsDone { get; private set; }

    /// <summary>Share of the work that is done, from 0 to 1.</summary>
    public virtual float Progress => IsDone ? 1f : 0f;

    public event Action<AsyncOperation> Completed
    {
        add
        {
            if (IsDone) due.Enqueue((this, value));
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
        foreach (var handler in handlers) due.Enqueue((this, handler));
        handlers = null;
    }

    /// <summary>Runs the handlers of operations that are done.</summary>
    internal static void RunCompletions()
    {
        var start = Stopwatch.GetTimestamp();
        for (int done = 0, count = due.Count; done < count; done++)
        {
            if (done > 0 && done % Batch == 0 && Stopwatch.GetElapsedTime(start).TotalMilliseconds >= Slice) break;
            var (operation, handler) = due.Dequeue();
            try { handler(operation); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }
}
