namespace Trelm.Engine;

/// <summary>An operation with a result; taking it early finishes the work at once.</summary>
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

    /// <summary>Waits for the rest of the work and gives its result.</summary>
    protected abstract T FinishNow();

    protected void Finish(T value)
    {
        if (IsDone) return;
        result = value;
        Finish();
    }
}
