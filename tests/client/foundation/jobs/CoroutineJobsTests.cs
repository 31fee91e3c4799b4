using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class CoroutineJobsTests : RunTest
{
    sealed class Job(string name, Action? during = null) : ICoroutine
    {
        public int CoroutineWeight { get; set; }
        public bool isBroken;
        public bool canExecute { get => isBroken ? throw new InvalidOperationException("on purpose") : field; set; } = true;

        public void Execute()
        {
            calls.Add(name);
            during?.Invoke();
        }
    }

    static readonly List<string> calls = [];

    public CoroutineJobsTests()
    {
        CoroutineManager.Create();
        calls.Clear();
    }

    [Fact]
    public void A_few_run_each_frame_from_the_newest_on()
    {
        CoroutineJobs hiding = new((int)CoroutineManager.CoroutinePriority.HIDE_FOREGROUND, 9, 4);
        CoroutineJobs showing = new((int)CoroutineManager.CoroutinePriority.DISPLAY_FOREGROUND, 2, 4);
        var nodes = Enumerable.Range(1, 5).Select(i => showing.AddJob(new Job("J" + i))).ToList();
        Job late = new("late") { canExecute = false };
        showing.AddJob(late);
        hiding.AddJob(new Job("hide"));
        Assert.Equal("J5 J4 hide", Frame());
        showing.MoveJobToFront(nodes[0]);
        late.canExecute = true;
        Assert.Equal("J1 late", Frame());
        var removed = nodes[1];
        showing.RemoveJob(ref removed);
        Assert.Equal((null, "J3"), (removed, Frame()));

        // behind a loading screen nobody minds a long frame
        for (var i = 0; i < 5; i++) showing.AddJob(new Job("all"));
        calls.Clear();
        Assert.Equal((true, 5), (showing.Finish(), calls.Count));
    }

    [Fact]
    public void A_job_may_fail_or_remove_itself_and_others()
    {
        CoroutineJobs jobs = new(0, 9, 4);
        ListT<ICoroutine>.Node? own = null, next = null;
        jobs.AddJob(new Job("first"));
        next = jobs.AddJob(new Job("next"));
        own = jobs.AddJob(new Job("own", () =>
        {
            jobs.RemoveJob(ref own);
            jobs.RemoveJob(ref next);
        }));
        jobs.AddJob(new Job("failing", () => throw new InvalidOperationException("on purpose")));
        jobs.AddJob(new Job("broken") { isBroken = true });
        Assert.Equal("failing own first", Frame());
        jobs.AddJob(new Job("again"));
        Assert.Equal("again", Frame());
    }

    [Fact]
    public void Delayed_components_wait_for_game_time()
    {
        var raised = 0;
        GameObject thing = new("thing", typeof(DelayDestroySelf));
        thing.Add<DelayTrigger>().@event.Add(() => raised++);
        GameLoop.Step(0.1f);
        GameLoop.Step(0.5f);
        Assert.True(thing.IsAlive());
        GameLoop.Step(0.2f);
        Assert.False(thing.IsAlive());

        var trigger = new GameObject("trigger").Add<DelayTrigger>(static made => made.delay = 0.5f);
        trigger.@event.Add(() => raised++);
        GameLoop.Step(0.4f);
        Assert.Equal(0, raised);
        GameLoop.Step(0.2f);
        GameLoop.Step(1f);
        Assert.Equal(1, raised);
    }

    static string Frame()
    {
        calls.Clear();
        GameLoop.Step();
        return string.Join(" ", calls);
    }
}
