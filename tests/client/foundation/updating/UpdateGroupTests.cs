using Trelm.Hexagons;

namespace Trelm.Tests.Foundation;

public sealed class UpdateGroupTests : RunTest
{
    static readonly List<string> calls = [];

    abstract class Ticker<T, E> : UpdatableT<T, E> where T : Ticker<T, E> where E : EnumUpdate, new()
    {
        public Action? OnTick;

        public override void Tick()
        {
            calls.Add(Name);
            OnTick?.Invoke();
        }

        public override void LateTick() => calls.Add(Name + " late");
    }

    sealed class Early : Ticker<Early, EnumOnlyUpdate>;
    sealed class Later : Ticker<Later, EnumOnlyUpdate>;
    sealed class Both : Ticker<Both, EnumUpdateAll>;
    sealed class OnlyLate : Ticker<OnlyLate, EnumOnlyLateUpdate>;
    sealed class Never : Ticker<Never, EnumUpdate>;

    public UpdateGroupTests()
    {
        UpdateManager.Create();
        calls.Clear();
    }

    [Fact]
    public void Groups_are_ticked_in_the_order_of_their_first_use_and_only_in_their_phases()
    {
        // All components of the same class form a group.
        var first = AddComponent<Early>("first");
        AddComponent<Later>("later");
        AddComponent<Early>("second");
        AddComponent<Both>("both");
        AddComponent<OnlyLate>("only");
        AddComponent<Never>("never");
        // A component notes its name in the normal phase, and its name with "late" in the late phase.
        Assert.Equal(["first", "second", "later", "both", "both late", "only late"], RunFrame());

        // A component that is enabled again joins the end of its group.
        first.Enabled = false;
        first.Enabled = true;
        Assert.Equal(["second", "first", "later"], RunFrame()[..3]);
    }

    [Fact]
    public void Components_can_join_and_leave_a_group_while_it_is_ticked()
    {
        var leaving = AddComponent<Early>("leaving");
        AddComponent<Early>("next");
        leaving.OnTick = () =>
        {
            leaving.Enabled = false;
            AddComponent<Early>("new");
        };
        // The next component has moved to the index that was ticked last, so it misses this frame.
        Assert.Equal(["leaving", "new"], RunFrame());
        Assert.Equal(["next", "new"], RunFrame());
    }

    [Fact]
    public void An_exception_in_one_component_does_not_stop_the_others()
    {
        AddComponent<Early>("failing").OnTick = () => throw new InvalidOperationException("on purpose");
        AddComponent<Early>("other");
        Assert.Equal(["failing", "other"], RunFrame());
    }

    static T AddComponent<T>(string name) where T : Component, new() => new GameObject(name).Add<T>();

    /// <summary>Runs a frame, and returns the names of the components that were ticked in it.</summary>
    static string[] RunFrame()
    {
        calls.Clear();
        GameLoop.Step();
        return [.. calls];
    }
}
