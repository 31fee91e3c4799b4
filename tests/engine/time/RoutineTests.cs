namespace Trelm.Engine.Tests;

public class RoutineTests : RunTest
{
    /// <summary>A component that can run a method when it is destroyed.</summary>
    class Owner : Component
    {
        public Action? WhenDestroyed;
        protected internal override void OnDestroyed() => WhenDestroyed?.Invoke();
    }

    /// <summary>The steps that have run.</summary>
    readonly List<string> trace = [];

    /// <summary>A routine with four steps and three kinds of waits between them.</summary>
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
    public void Routine_continues_when_its_wait_is_over()
    {
        var owner = new GameObject("owner").Add<Owner>();
        var routine = owner.Run(Steps());
        // After its first step, the routine waits for the next frame.
        Assert.Equal(["first"], trace);
        GameLoop.Step(0.1f);
        Assert.Equal(2, trace.Count);
        // The routine now waits for 0.25 seconds, which are over in the third frame from here.
        GameLoop.Step(0.1f);
        GameLoop.Step(0.1f);
        Assert.Equal(2, trace.Count);
        GameLoop.Step(0.1f);
        // The third step runs in this frame. It waits only for the end of the frame, so the last step runs in the same frame.
        Assert.Equal(["first", "second", "third", "last"], trace);
        Assert.True(routine.IsDone);
    }

    [Fact]
    public void Deactivating_an_object_ends_its_routines_but_not_its_delayed_calls()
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
    public void Routine_started_while_its_component_is_destroyed_ends_after_the_first_step()
    {
        var owner = new GameObject("owner").Add<Owner>();
        owner.WhenDestroyed = () => owner.Run(Steps());
        EngineObject.DestroyNow(owner);
        GameLoop.Step();
        Assert.Equal(["first"], trace);
    }

    [Fact]
    public void Exception_in_a_condition_ends_only_its_own_routine()
    {
        static IEnumerator<Wait> Broken()
        {
            yield return Wait.Until(() => throw new InvalidOperationException("broken on purpose"));
        }
        var broken = Routine.Start(Broken());
        Routine.Start(Steps());
        GameLoop.Step();
        // The other routine has continued with its second step.
        Assert.True(broken.IsDone);
        Assert.Equal(["first", "second"], trace);
    }

    /// <summary>An operation that is done as soon as its result is read, which is always 7.</summary>
    sealed class Load : AsyncOperation<int>
    {
        protected override int FinishNow() => 7;
    }

    [Fact]
    public void Completion_handlers_run_between_frames_in_the_order_in_which_they_were_added()
    {
        var load = new Load();
        load.Completed += _ => trace.Add("a");
        // Reading the result finishes the operation now, but its handlers wait for the next frame.
        Assert.Equal(7, load.Result);
        load.Completed += _ => trace.Add("b");
        Assert.Empty(trace);
        GameLoop.Step();
        Assert.Equal(["a", "b"], trace);
    }

    [Fact]
    public void Many_completion_handlers_are_distributed_over_several_frames()
    {
        const int many = 500;
        var load = new Load();
        // The first handler alone takes longer than all handlers may take in a frame. The time is only checked after a group of handlers,
        // so some of the others still run in the same frame.
        load.Completed += _ => Thread.Sleep(10);
        var order = new List<int>();
        for (var i = 0; i < many; i++)
        {
            var number = i;
            load.Completed += _ => order.Add(number);
        }
        // Reading the result, which is always 7, finishes the operation. The handlers run from the next frame on.
        Assert.Equal(7, load.Result);
        GameLoop.Step();
        Assert.InRange(order.Count, 1, many - 1);
        for (var i = 0; i < many && order.Count < many; i++) GameLoop.Step();
        Assert.Equal(Enumerable.Range(0, many), order);
    }
}
