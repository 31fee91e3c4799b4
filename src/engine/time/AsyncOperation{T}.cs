namespace Trelm.Engine;

/// <summary>An operation with a result. Reading the result early finishes the work at once, and the caller waits for it.</summary>
public abstract class AsyncOperation<T> : AsyncOperation
{
    T result = default!;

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

    protected void Finish(T value)
    {
        if (IsDone) return;
        result = value;
        Finish();
    }
}
