namespace Trelm.Foundation;

/// <summary>Jobs of which a few run each frame, the newest first.</summary>
public sealed class CoroutineJobs
{
    readonly ListT<ICoroutine> m_jobs;
    readonly int m_processMaxWeight;

    /// <param name="priority">Lists with a lower one run first.</param>
    /// <param name="countPerFrame">The most jobs that run in a frame.</param>
    public CoroutineJobs(int priority, int countPerFrame, int capacity)
    {
        this.priority = priority;
        m_processMaxWeight = countPerFrame;
        m_jobs = new(capacity);
        CoroutineManager.Instance?.AddJobs(this);
    }

    public int priority { get; }

    /// <summary>Gives the node by which the job is moved or removed.</summary>
    public ListT<ICoroutine>.Node AddJob<T>(T job) where T : ICoroutine => m_jobs.Push(job);

    /// <summary>Lets the job run before all others.</summary>
    public void MoveJobToFront(ListT<ICoroutine>.Node node)
    {
        if (IsWaiting(node)) m_jobs.MoveNodeToTail(node);
    }

    public void RemoveJob(ref ListT<ICoroutine>.Node? node)
    {
        if (IsWaiting(node)) m_jobs.Remove(node);
        node = null;
    }

    /// <summary>Runs this frame's share; a job that is not ready stays and costs nothing of it.</summary>
    public void Execute() => Execute(m_processMaxWeight);

    /// <summary>Runs all that are ready, while nobody minds a long frame; true when none is left.</summary>
    public bool Finish()
    {
        Execute(int.MaxValue);
        return m_jobs.Tail is null;
    }

    void Execute(int budget)
    {
        for (var node = m_jobs.Tail; node is not null && budget > 0;)
        {
            var job = node.value;
            var next = node.prev;
            var isTaken = false;
            try
            {
                if (job.canExecute)
                {
                    // taken out before it runs: it may fail, or want to remove itself
                    m_jobs.Remove(node);
                    isTaken = true;
                    budget--;
                    job.Execute();
                }
            }
            catch (Exception exception)
            {
                Log.Exception(exception);
                // one that can't even say whether it is ready never will be
                if (!isTaken) m_jobs.Remove(node);
            }
            // the job may have removed the one that comes next
            node = next is null || IsWaiting(next) ? next : m_jobs.Tail;
        }
    }

    /// <summary>False for the node of a job that has run, which went back to the pool.</summary>
    static bool IsWaiting(ListT<ICoroutine>.Node? node) => node?.value is not null;
}
