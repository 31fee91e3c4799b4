namespace Trelm.Foundation;

/// <summary>
/// A job for a <see cref="CoroutineJobs"/> list. It runs once, in the first frame that has room for it and in which it is ready.
/// </summary>
public interface ICoroutine
{
    /// <summary>A number for the job's own use. The job lists do not read it.</summary>
    int CoroutineWeight { get; set; }

    /// <summary>True when the job is ready. A job that is not ready stays in its list and is asked again in the next frame.</summary>
    bool canExecute { get; }
    void Execute();
}
