namespace Trelm.Engine;

/// <summary>Reads or decodes data on another thread, and then makes the result from it on the main thread.</summary>
public sealed class BackgroundOperation<TRead, T> : AsyncOperation<T>
{
    readonly Task<TRead> reading;
    readonly Func<TRead, T> make;
    readonly Func<Exception, T> failed;

    /// <summary>Starts the operation.</summary>
    /// <param name="read">Runs on another thread and returns the data.</param>
    /// <param name="make">Runs on the main thread, and makes the result from the data.</param>
    /// <param name="failed">Returns the result when one of the other two functions has thrown an exception.</param>
    public BackgroundOperation(Func<TRead> read, Func<TRead, T> make, Func<Exception, T> failed)
    {
        this.make = make;
        this.failed = failed;
        reading = Task.Run(read);
        reading.ContinueWith(_ => MainThread.Post(FinishOnMainThread), TaskScheduler.Default);
    }

    void FinishOnMainThread()
    {
        if (!IsDone) Finish(FinishNow());
    }

    protected override T FinishNow()
    {
        try { return make(reading.GetAwaiter().GetResult()); }
        catch (Exception exception) { return failed(exception); }
    }
}
