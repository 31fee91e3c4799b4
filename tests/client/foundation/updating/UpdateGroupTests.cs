using Trelm.Hexagons;

namespace Trelm.Tests.Foundation;

public sealed class UpdateGroupTests : RunTest
{
    static readonly List<string> calls = [];

    abstract class Ticker<T, E> : UpdatableT<T, E> where T : Ticker<T, E> where E : EnumUpdate, new()
    {
        public Action? During;

        public override void Tick()
        {
            calls.Add(Name);
            During?.Invoke();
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
    public void Groups_tick_in_the_order_of_their_first_use_and_in_their_phases()
    {
        var first = Make<Early>("first");
        Make<Later>("later");
        Make<Early>("second");
        Make<Both>("both");
        Make<OnlyLate>("only");
        Make<Never>("never");
        Assert.Equal(["first", "second", "later", "both", "both late", "only late"], Frame());

        first.Enabled = false;
        first.Enabled = true;
        Assert.Equal(["second", "first", "later"], Frame()[..3]);
    }

    [Fact]
    public void Members_may_come_and_go_during_the_pass()
    {
        var leaving = Make<Early>("leaving");
        Make<Early>("next");
        leaving.During = () =>
        {
            leaving.Enabled = false;
            Make<Early>("new");
        };
        // the next one has moved into the place that was just ticked
        Assert.Equal(["leaving", "new"], Frame());
        Assert.Equal(["next", "new"], Frame());
    }

    [Fact]
    public void A_member_that_fails_does_not_cost_the_others_their_tick()
    {
        Make<Early>("failing").During = () => throw new InvalidOperationException("on purpose");
        Make<Early>("other");
        Assert.Equal(["failing", "other"], Frame());
    }

    static T Make<T>(string name) where T : Component, new() => new GameObject(name).Add<T>();

    static string[] Frame()
    {
        calls.Clear();
        GameLoop.Step();
        return [.. calls];
    }
}
