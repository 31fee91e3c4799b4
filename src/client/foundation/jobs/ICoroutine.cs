namespace Trelm.Foundation;

/// <summary>A job that is run in some frame, once it can be.</summary>
public interface ICoroutine
{
    /// <summary>For the jobs' own use.</summary>
    int CoroutineWeight { get; set; }

    bool canExecute { get; }
    void Execute();
}
