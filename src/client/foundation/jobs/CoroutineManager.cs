namespace Trelm.Foundation;

/// <summary>Runs all job lists in every frame, in the order of their priority.</summary>
public sealed class CoroutineManager : MonoSingletonT<CoroutineManager>
{
    /// <summary>Priorities of the job lists. Lists with a lower value run first.</summary>
    public enum CoroutinePriority { DISPLAY_FOREGROUND = 0, HIDE_FOREGROUND = 1 }

    readonly List<CoroutineJobs> coroutineJobs = new(4);

    /// <summary>Adds a job list, which is then executed in every frame.</summary>
    public void AddJobs(CoroutineJobs jobs)
    {
        coroutineJobs.Add(jobs);
        coroutineJobs.Sort(static (a, b) => a.priority.CompareTo(b.priority));
    }

    protected override void OnFrame()
    {
        for (var i = 0; i < coroutineJobs.Count; i++) coroutineJobs[i].Execute();
    }
}
