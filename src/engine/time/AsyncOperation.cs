namespace Trelm.Engine;

/// <summary>Work that ends in some later frame. Handlers run between frames, in the order of attaching, never inside the call that starts or attaches.</summary>
public abstract class AsyncOperation
{
    static readonly Queue<(AsyncOperation Operation, Action<AsyncOperation> Handler)> due = new();

    List<Action<AsyncOperation>>? handlers;

    static AsyncOperation() => App.RunEnded += due.Clear;

    public bool IsDone { get; private set; }

    /// <summary>0 to 1.</summary>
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

    /// <summary>Marks the end; call it on the main thread.</summary>
    protected void Finish()
    {
        if (IsDone) return;
        IsDone = true;
        if (handlers is null) return;
        foreach (var handler in handlers) due.Enqueue((this, handler));
        handlers = null;
    }

    internal static void RunCompletions()
    {
        for (var left = due.Count; left > 0; left--)
        {
            var (operation, handler) = due.Dequeue();
            try { handler(operation); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }
}
