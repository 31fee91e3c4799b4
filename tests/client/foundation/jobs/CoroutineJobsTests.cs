using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class CoroutineJobsTests : RunTest
{
    sealed class Job(string name, Action? onExecute = null) : ICoroutine
    {
        public int CoroutineWeight { get; set; }
        public bool throwsInCanExecute;
        public bool canExecute { get => throwsInCanExecute ? throw new InvalidOperationException("on purpose") : field; set; } = true;

        public void Execute()
        {
            calls.Add(name);
            onExecute?.Invoke();
        }
    }

    static readonly List<string> calls = [];

    public CoroutineJobsTests()
    {
        CoroutineManager.Create();
        calls.Clear();
    }

    [Fact]
    public void A_limited_number_of_jobs_runs_in_each_frame_the_newest_first()
    {
        CoroutineJobs hiding = new((int)CoroutineManager.CoroutinePriority.HIDE_FOREGROUND, countPerFrame: 9, capacity: 4);
        CoroutineJobs showing = new((int)CoroutineManager.CoroutinePriority.DISPLAY_FOREGROUND, countPerFrame: 2, capacity: 4);
        var nodes = Enumerable.Range(1, 5).Select(i => showing.AddJob(new Job("J" + i))).ToList();
        Job late = new("late") { canExecute = false };
        showing.AddJob(late);
        hiding.AddJob(new Job("hide"));
        // The list "showing" comes first, because of its priority. In each frame, the two newest of its jobs that are ready run. The job
        // "late" is not ready.
        Assert.Equal("J5 J4 hide", RunFrame());

        // The job J1 moves to the front. After it, "late" is the newest job, and is ready now.
        showing.MoveJobToFront(nodes[0]);
        late.canExecute = true;
        Assert.Equal("J1 late", RunFrame());

        // The jobs J2 and J3 are left. Remove J2.
        var removed = nodes[1];
        showing.RemoveJob(ref removed);
        Assert.Equal((null, "J3"), (removed, RunFrame()));

        // Finish runs all jobs at once, without the limit.
        for (var i = 0; i < 5; i++) showing.AddJob(new Job("all"));
        calls.Clear();
        Assert.Equal((true, 5), (showing.Finish(), calls.Count));
    }

    [Fact]
    public void Other_jobs_still_run_when_a_job_fails_or_removes_itself_and_others()
    {
        CoroutineJobs jobs = new(priority: 0, countPerFrame: 9, capacity: 4);
        ListT<ICoroutine>.Node? own = null, next = null;
        jobs.AddJob(new Job("first"));
        next = jobs.AddJob(new Job("next"));
        own = jobs.AddJob(new Job("own", () =>
        {
            jobs.RemoveJob(ref own);
            jobs.RemoveJob(ref next);
        }));
        jobs.AddJob(new Job("failing", () => throw new InvalidOperationException("on purpose")));
        jobs.AddJob(new Job("broken") { throwsInCanExecute = true });
        // The newest job runs first. The job "broken" fails before it runs, and the job "own" removes the job "next".
        Assert.Equal("failing own first", RunFrame());
        jobs.AddJob(new Job("again"));
        Assert.Equal("again", RunFrame());
    }

    [Fact]
    public void The_delayed_components_act_after_their_delay_in_game_time()
    {
        var raised = 0;
        // By default, DelayDestroySelf destroys its object after 0.6 seconds, and DelayTrigger raises its event after one second. So this
        // event is never raised. The 0.6 seconds begin in the first frame of the object, so the length of this frame does not count.
        GameObject delayed = new("delayed", typeof(DelayDestroySelf));
        delayed.Add<DelayTrigger>().@event.Add(() => raised++);
        GameLoop.Step(0.1f);
        GameLoop.Step(0.5f);
        Assert.True(delayed.IsAlive());
        GameLoop.Step(0.2f);
        Assert.False(delayed.IsAlive());

        // This event is raised once, after half a second.
        var trigger = new GameObject("trigger").Add<DelayTrigger>(static made => made.delay = 0.5f);
        trigger.@event.Add(() => raised++);
        GameLoop.Step(0.4f);
        Assert.Equal(0, raised);
        GameLoop.Step(0.2f);
        GameLoop.Step(1f);
        Assert.Equal(1, raised);
    }

    /// <summary>Runs a frame, and returns the names of the jobs that were executed in it.</summary>
    static string RunFrame()
    {
        calls.Clear();
        GameLoop.Step();
        return string.Join(" ", calls);
    }
}
