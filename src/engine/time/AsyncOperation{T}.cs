namespace Trelm.Engine;

/// <summary>An operation with a result.</summary>
public abstract class AsyncOperation<T> : AsyncOperation
{
    T result = default!;

    /// <summary>The result. Reading it before the operation is done finishes the work now, and the caller waits for it.</summary>
    public T Result
    {
        get
        {
            if (!IsDone) Finish(FinishNow());
            return result;
        }
    }

    /// <summary>Does the rest of the work now and returns its result.</summary>
    protected abstract T FinishNow();

    /// <summary>Sets the result and marks the operation as done.</summary>
    protected void Finish(T value)
    {
        if (IsDone) return;
        result = value;
        Finish();
    }
}
