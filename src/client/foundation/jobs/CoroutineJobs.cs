namespace Trelm.Foundation;

/// <summary>A list of jobs that are spread over several frames. In each frame a limited number of them runs, the newest first.</summary>
public sealed class CoroutineJobs
{
    /// <summary>The waiting jobs. The newest is at the tail and runs first.</summary>
    readonly ListT<ICoroutine> m_jobs;

    /// <summary>Highest number of jobs that run in a frame.</summary>
    readonly int m_processMaxWeight;

    /// <summary>Creates a list and adds it to the <see cref="CoroutineManager"/>, which runs its jobs.</summary>
    /// <param name="priority">Job lists with a lower value run first.</param>
    /// <param name="countPerFrame">Highest number of jobs that run in a frame.</param>
    public CoroutineJobs(int priority, int countPerFrame, int capacity)
    {
        this.priority = priority;
        m_processMaxWeight = countPerFrame;
        m_jobs = new(capacity);
        CoroutineManager.Instance?.AddJobs(this);
    }

    public int priority { get; }

    /// <summary>Adds a job. The returned node is needed to move or remove the job later.</summary>
    public ListT<ICoroutine>.Node AddJob<T>(T job) where T : ICoroutine => m_jobs.Push(job);

    /// <summary>Moves the job to the front, so that it is the next one to run.</summary>
    public void MoveJobToFront(ListT<ICoroutine>.Node node)
    {
        if (IsWaiting(node)) m_jobs.MoveNodeToTail(node);
    }

    public void RemoveJob(ref ListT<ICoroutine>.Node? node)
    {
        if (IsWaiting(node)) m_jobs.Remove(node);
        node = null;
    }

    /// <summary>
    /// Runs the jobs of this frame, up to the number that is allowed per frame. Jobs that are not ready stay in the list, and others run
    /// instead.
    /// </summary>
    public void Execute() => Execute(m_processMaxWeight);

    /// <summary>
    /// Runs all jobs that are ready, without a limit, for moments when a long frame does no harm. Returns true if no job is left.
    /// </summary>
    public bool Finish()
    {
        Execute(int.MaxValue);
        return m_jobs.Tail is null;
    }

    /// <summary>Runs jobs that are ready, from the newest to the oldest, until the given number of them has run.</summary>
    void Execute(int maxCount)
    {
        var executedCount = 0;
        var node = m_jobs.Tail;
        while (node is not null && executedCount < maxCount)
        {
            var job = node.value;
            var nextNode = node.prev;
            var isRemoved = false;
            try
            {
                if (job.canExecute)
                {
                    // Remove the job before it runs, because it may throw an exception or remove itself.
                    m_jobs.Remove(node);
                    isRemoved = true;
                    executedCount++;
                    job.Execute();
                }
            }
            catch (Exception exception)
            {
                Log.Exception(exception);
                // The job is still in the list, so canExecute has failed. Remove the job, because this would happen in every frame.
                if (!isRemoved) m_jobs.Remove(node);
            }
            // The job may have removed the next node. Then start again with the newest job. Nothing runs twice, because jobs leave the list
            // when they run.
            var isNextNodeGone = nextNode is not null && !IsWaiting(nextNode);
            node = isNextNodeGone ? m_jobs.Tail : nextNode;
        }
    }

    /// <summary>
    /// Returns true when the job of a node is still in the list. Removing a node returns it to its pool, which clears the job.
    /// </summary>
    static bool IsWaiting(ListT<ICoroutine>.Node? node) => node?.value is not null;
}
