namespace Trelm.Engine.Tests;

public class RoutineTests : RunTest
{
    class Owner : Component
    {
        public Action? WhenDestroyed;
        protected internal override void OnDestroyed() => WhenDestroyed?.Invoke();
    }

    readonly List<string> trace = [];

    IEnumerator<Wait> Steps()
    {
        trace.Add("first");
        yield return Wait.Frame;
        trace.Add("second");
        yield return Wait.Seconds(0.25f);
        trace.Add("third");
        yield return Wait.EndOfFrame;
        trace.Add("last");
    }

    [Fact]
    public void Steps_run_when_they_are_due()
    {
        var owner = new GameObject("owner").Add<Owner>();
        var routine = owner.Run(Steps());
        Assert.Equal(["first"], trace);
        GameLoop.Step(0.1f);
        Assert.Equal(2, trace.Count);
        GameLoop.Step(0.1f);
        GameLoop.Step(0.1f);
        Assert.Equal(2, trace.Count);
        GameLoop.Step(0.1f);
        Assert.Equal(["first", "second", "third", "last"], trace);
        Assert.True(routine.IsDone);
    }

    [Fact]
    public void Deactivating_ends_routines_but_not_delayed_calls()
    {
        var owner = new GameObject("owner").Add<Owner>();
        owner.Run(Steps());
        owner.After(0f, () => trace.Add("delayed"));
        owner.Object.SetActive(false);
        Assert.Equal(["first"], trace);
        GameLoop.Step();
        GameLoop.Step();
        Assert.Equal(["first", "delayed"], trace);
    }

    [Fact]
    public void What_a_component_starts_at_its_end_does_not_outlive_it()
    {
        var owner = new GameObject("owner").Add<Owner>();
        owner.WhenDestroyed = () => owner.Run(Steps());
        EngineObject.DestroyNow(owner);
        GameLoop.Step();
        Assert.Equal(["first"], trace);
    }

    [Fact]
    public void A_broken_condition_ends_its_own_routine_only()
    {
        static IEnumerator<Wait> Broken()
        {
            yield return Wait.Until(() => throw new InvalidOperationException("broken on purpose"));
        }
        var broken = Routine.Start(Broken());
        Routine.Start(Steps());
        GameLoop.Step();
        Assert.True(broken.IsDone);
        Assert.Equal(["first", "second"], trace);
    }

    sealed class Load : AsyncOperation<int>
    {
        protected override int FinishNow() => 7;
    }

    [Fact]
    public void Completions_run_between_frames_in_the_order_of_attaching()
    {
        var load = new Load();
        load.Completed += _ => trace.Add("a");
        Assert.Equal(7, load.Result);
        load.Completed += _ => trace.Add("b");
        Assert.Empty(trace);
        GameLoop.Step();
        Assert.Equal(["a", "b"], trace);
    }

    [Fact]
    public void Very_many_completions_are_shared_out_over_frames()
    {
        const int many = 500;
        var load = new Load();
        load.Completed += _ => Thread.Sleep(10);
        var order = new List<int>();
        for (var i = 0; i < many; i++)
        {
            var number = i;
            load.Completed += _ => order.Add(number);
        }
        Assert.Equal(7, load.Result);
        GameLoop.Step();
        Assert.InRange(order.Count, 1, many - 1);
        for (var i = 0; i < many && order.Count < many; i++) GameLoop.Step();
        Assert.Equal(Enumerable.Range(0, many), order);
    }
}
