namespace Trelm.Foundation;

/// <summary>
/// A worker thread for jobs. The caller passes a list of jobs and receives an event that is set when all of them have run.
/// </summary>
public sealed class JobThreadPool
{
    /// <summary>The instance that the whole program shares. Its thread starts on first use.</summary>
    public static readonly JobThreadPool m_instance = new(multiThreadingEnable: true);

    public static JobThreadPool Instance => m_instance;

    // Protects pendingSets, unusedSets, the jobs inside the sets, and the resetting of setsAvailable.
    readonly Lock gate = new();
    readonly Queue<JobSet> pendingSets = new();
    readonly Stack<JobSet> unusedSets = new();

    /// <summary>Wakes the worker thread. The event stays signalled as long as <see cref="pendingSets"/> contains jobs.</summary>
    readonly ManualResetEventSlim setsAvailable = new(false, spinCount: 0);

    /// <summary>Messages of the exceptions that were already logged.</summary>
    readonly HashSet<string> reportedErrors = [];
    readonly bool hasThread;

    public JobThreadPool(bool multiThreadingEnable)
    {
        hasThread = multiThreadingEnable;
        if (hasThread) new Thread(ThreadMain) { IsBackground = true, Name = "Jobs" }.Start();
    }

    /// <summary>
    /// Passes jobs to the worker thread, which runs them from the last to the first. Without a worker thread, they run at once, from the
    /// first to the last, so no job may depend on another one. The list is copied, so the caller may change it at once.
    /// </summary>
    /// <returns>
    /// An event that is set when all jobs have run. Null if there is nothing to wait for: the list is empty, or there is no worker thread
    /// and the jobs have run already.
    /// </returns>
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
            if (!unusedSets.TryPop(out var set)) set = new();
            set.Init(jobList, deltaTime);
            pendingSets.Enqueue(set);
            setsAvailable.Set();
            return set.Finished;
        }
    }

    /// <summary>The work of the worker thread: waits for jobs and runs them, as long as the program runs.</summary>
    void ThreadMain()
    {
        while (true)
        {
            setsAvailable.Wait();
            while (ProcessOneJob()) { }
        }
    }

    /// <summary>Runs one job on the worker thread. Returns false if no job is left.</summary>
    bool ProcessOneJob()
    {
        JobSet? set;
        IJob job;
        bool isLast;
        lock (gate)
        {
            if (!pendingSets.TryPeek(out set))
            {
                // Reset the event under the same lock that protects adding a set. Otherwise the wake-up for a set that is added right now
                // could be lost.
                setsAvailable.Reset();
                return false;
            }
            isLast = set.PollOneJob(out job);
            if (isLast) pendingSets.Dequeue();
        }

        Run(job, set.DeltaTime);
        if (isLast)
        {
            // The only worker thread runs the jobs in turn, so all other jobs of this set are already finished.
            set.Finished.Set();
            lock (gate) unusedSets.Push(set);
        }
        return true;
    }

    /// <summary>
    /// Runs one job. An exception stops neither the other jobs nor the thread, and is logged only once, as a job may fail in every frame.
    /// </summary>
    void Run(IJob job, float deltaTime)
    {
        try { job.JobUpdate(deltaTime); }
        catch (Exception exception)
        {
            if (reportedErrors.Add(exception.Message)) Log.Exception(exception);
        }
    }

    /// <summary>A piece of work for the worker thread.</summary>
    public interface IJob
    {
        void JobUpdate(float deltaTime);
    }

    /// <summary>The jobs of one call of <see cref="KickJobs"/>. The set is pooled and used again after the jobs have run.</summary>
    sealed class JobSet
    {
        readonly List<IJob> jobs = [];

        public ManualResetEventSlim Finished { get; } = new(false);
        public float DeltaTime { get; private set; }

        /// <summary>Copies the jobs into this set and resets its event.</summary>
        public void Init(List<IJob> jobList, float deltaTime)
        {
            jobs.Clear();
            jobs.AddRange(jobList);
            DeltaTime = deltaTime;
            Finished.Reset();
        }

        /// <summary>Takes the last job out of the set. Returns true if no other job is left.</summary>
        public bool PollOneJob(out IJob job)
        {
            job = jobs[^1];
            jobs.RemoveAt(jobs.Count - 1);
            return jobs.Count == 0;
        }
    }
}
