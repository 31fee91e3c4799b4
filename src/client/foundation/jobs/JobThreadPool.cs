namespace Trelm.Foundation;

/// <summary>The one worker thread: takes a list of jobs a frame and sets an event when all of them have run.</summary>
public sealed class JobThreadPool
{
    /// <summary>The pool of the process; its thread starts with the first use.</summary>
    public static readonly JobThreadPool m_instance = new(multiThreadingEnable: true);

    public static JobThreadPool Instance => m_instance;

    // Guards the two lists, the jobs of each set and the resetting of the wake event.
    readonly Lock gate = new();
    readonly Queue<JobSet> pendingJobs = new();
    readonly Stack<JobSet> jobPool = new();
    readonly ManualResetEventSlim jobsInPool = new(false, spinCount: 0);
    readonly HashSet<string> reported = [];
    readonly bool hasThread;

    public JobThreadPool(bool multiThreadingEnable)
    {
        hasThread = multiThreadingEnable;
        if (hasThread) new Thread(ThreadMain) { IsBackground = true, Name = "Jobs" }.Start();
    }

    /// <summary>Hands over the jobs, which the worker runs from the last to the first; the list may be reused at once.</summary>
    /// <returns>Set when all have run; null where nothing was handed over: no jobs, or no thread and they have run already.</returns>
    public ManualResetEventSlim? KickJobs(List<IJob> jobList, float deltaTime)
    {
        if (jobList.Count == 0) return null;
        if (!hasThread)
        {
            foreach (var job in jobList) Run(job, deltaTime);
            return null;
        }
        lock (gate)
        {
            if (!jobPool.TryPop(out var set)) set = new();
            set.Init(jobList, deltaTime);
            pendingJobs.Enqueue(set);
            jobsInPool.Set();
            return set.Finished;
        }
    }

    void ThreadMain()
    {
        while (true)
        {
            jobsInPool.Wait();
            while (ProcessOneJob()) { }
        }
    }

    bool ProcessOneJob()
    {
        JobSet? set;
        IJob job;
        bool isLast;
        lock (gate)
        {
            if (!pendingJobs.TryPeek(out set))
            {
                // under the lock that queues and wakes, so that a set queued from now on wakes again
                jobsInPool.Reset();
                return false;
            }
            isLast = set.PollOneJob(out job);
            if (isLast) pendingJobs.Dequeue();
        }

        Run(job, set.DeltaTime);
        if (isLast)
        {
            set.Finished.Set();
            lock (gate) jobPool.Push(set);
        }
        return true;
    }

    /// <summary>A job that fails stops neither the others nor the worker; the log hears of each mistake once, not in every frame.</summary>
    void Run(IJob job, float deltaTime)
    {
        try { job.JobUpdate(deltaTime); }
        catch (Exception exception)
        {
            if (reported.Add(exception.Message)) Log.Exception(exception);
        }
    }

    /// <summary>Work for the worker thread.</summary>
    public interface IJob
    {
        void JobUpdate(float deltaTime);
    }

    /// <summary>The jobs of one hand-over; it is used again once they have run.</summary>
    sealed class JobSet
    {
        readonly List<IJob> jobs = [];

        public ManualResetEventSlim Finished { get; } = new(false);
        public float DeltaTime { get; private set; }

        public void Init(List<IJob> jobList, float deltaTime)
        {
            jobs.Clear();
            jobs.AddRange(jobList);
            DeltaTime = deltaTime;
            Finished.Reset();
        }

        /// <summary>Takes the last job and says whether it was the only one left.</summary>
        public bool PollOneJob(out IJob job)
        {
            job = jobs[^1];
            jobs.RemoveAt(jobs.Count - 1);
            return jobs.Count == 0;
        }
    }
}
