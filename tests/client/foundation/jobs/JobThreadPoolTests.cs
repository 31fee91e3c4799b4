using System.Collections.Concurrent;
using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class JobThreadPoolTests : RunTest
{
    sealed class Job(Action<float> run) : JobThreadPool.IJob
    {
        public void JobUpdate(float deltaTime) => run(deltaTime);
    }

    /// <summary>Milliseconds after which a job counts as stuck.</summary>
    const int TimeOut = 10_000;

    readonly ConcurrentQueue<string> ran = new();

    /// <summary>Creates jobs that note their names when they run. A job with the name "fails" throws an exception.</summary>
    List<JobThreadPool.IJob> Jobs(params string[] names) => [.. names.Select(name => new Job(_ =>
    {
        ran.Enqueue(name);
        // This throws an exception, because only the main thread may destroy objects.
        if (name == "fails") EngineObject.Destroy(null);
    }))];

    [Fact]
    public void The_worker_thread_runs_jobs_from_last_to_first_and_continues_after_a_failure()
    {
        JobThreadPool pool = new(multiThreadingEnable: true);
        // The job "fails" throws an exception, because it destroys an object, which only the main thread may do.
        var jobs = Jobs("a", "fails", "c");
        var finished = pool.KickJobs(jobs, deltaTime: 0.1f)!;
        jobs.Clear();       // The pool has copied the list, so the caller can reuse it.
        Assert.True(finished.Wait(TimeOut));
        Assert.Equal(["c", "fails", "a"], ran);

        // For an empty list, there is nothing to wait for.
        Assert.Null(pool.KickJobs(jobs, deltaTime: 0.1f));

        // The same exception is logged only once.
        Assert.True(pool.KickJobs(Jobs("fails"), deltaTime: 0.1f)!.Wait(TimeOut));
        GameLoop.Step();
        Assert.Contains("'Destroy' belongs to the main thread", Assert.Single(Errors));
    }

    [Fact]
    public void Without_a_worker_thread_the_jobs_run_at_once_in_their_order()
    {
        Assert.Null(new JobThreadPool(multiThreadingEnable: false).KickJobs(Jobs("a", "b"), deltaTime: 0.1f));
        Assert.Equal(["a", "b"], ran);
    }

    [Fact]
    public void The_event_is_set_for_every_list_of_jobs()
    {
        JobThreadPool pool = new(multiThreadingEnable: true);
        var sum = 0f;
        List<JobThreadPool.IJob> jobs = [new Job(delta => sum += delta)];
        HashSet<ManualResetEventSlim> events = [];
        // A mistake in the synchronisation of the two threads would rarely have an effect, so repeat this very often.
        for (var frame = 0; frame < 20000; frame++)
        {
            var finished = pool.KickJobs(jobs, deltaTime: 1f)!;
            events.Add(finished);
            Assert.True(finished.Wait(TimeOut));
            Assert.Equal(frame + 1, sum);       // The job has run once in each frame.
        }
        // The events are reused. A second one is created if the next jobs come before the worker thread has released the first event.
        Assert.InRange(events.Count, 1, 2);
    }
}
