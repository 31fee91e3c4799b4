using Trelm.Battle;

namespace Trelm.Tests.Battle;

public class FSMBaseTests
{
    enum Mood { Calm, Angry, Stubborn }

    readonly List<string> heard = [];
    readonly FSMBase<string> machine = new();
    readonly Listener calm, angry, stubborn;

    public FSMBaseTests()
    {
        machine.AddState(0, calm = new(heard, "calm"));
        machine.AddState(1, angry = new(heard, "angry"));
        machine.AddState(2, stubborn = new(heard, "stubborn") { Refuses = true });
        machine.SetAgent("dog");
    }

    [Fact]
    public void A_change_leaves_one_state_and_enters_the_next_with_its_record()
    {
        machine.ChangeState(Mood.Calm, new() { floatVal1 = 1f });
        machine.ChangeState(Mood.Angry, new() { floatVal1 = 2f });
        machine.Update(0.5f);
        Assert.Equal(["calm from 0 with 1", "calm to 1", "angry from 0 with 2", "angry dog 0.5"], heard);
        Assert.True(angry.IsActive() && !calm.IsActive());
    }

    [Fact]
    public void The_current_state_is_entered_again_without_being_asked_or_left()
    {
        machine.InitState(Mood.Stubborn);
        Assert.True(machine.ChangeState(stubborn, new() { floatVal1 = 3f }));
        Assert.Equal(["stubborn from 2 with 0", "stubborn from 2 with 3"], heard);
    }

    [Fact]
    public void A_state_that_refuses_stays_until_the_machine_begins_anew()
    {
        machine.InitState(Mood.Stubborn);
        Assert.False(machine.ChangeState(calm, default));
        Assert.Equal((2, true), (machine.CurStateID, stubborn.IsActive()));
        machine.InitState(Mood.Calm);
        Assert.Equal(["stubborn from 2 with 0", "calm from 0 with 0"], heard);
        Assert.False(stubborn.IsActive());
    }

    [Fact]
    public void A_machine_that_is_given_back_forgets_its_agent_in_every_state()
    {
        machine.InitState(Mood.Calm);
        heard.Clear();
        machine.Reset();
        Assert.Equal(["calm ends", "angry ends", "stubborn ends"], heard);
        Assert.Null(machine.mAgent);
    }

    [Fact]
    public void A_change_ordered_on_entering_wins()
    {
        machine.InitState(Mood.Calm);
        angry.OnEntered = () => machine.ChangeState(Mood.Stubborn);
        machine.ChangeState(Mood.Angry);
        Assert.Equal(stubborn, machine.GetCurrentState());
        Assert.Equal(["calm from 0 with 0", "calm to 1", "angry from 0 with 0", "angry to 2", "stubborn from 1 with 0"], heard);
    }

    [Fact]
    public void Unknown_states_are_reported_and_change_nothing()
    {
        List<string> errors = [];
        void Listen(string text, string trace, LogKind kind) => errors.Add(text);
        Log.Entry += Listen;
        machine.InitState(7);
        machine.ChangeState(0);
        machine.ChangeState(7);
        Assert.Null(machine.GetState(7));
        machine.AddState(0, new Listener(heard, "another"));
        Log.Entry -= Listen;
        Assert.Equal((calm, calm), (machine.GetCurrentState(), machine.GetState(0)));
        Assert.Collection(errors, text => Assert.Contains("状态机初始化没有该状态", text), text => Assert.Contains("状态机没有该状态", text), text => Assert.Contains("iStateID: 7", text));
    }

    sealed class Listener(List<string> heard, string name) : FSMStateBase<string>
    {
        public bool Refuses;
        public Action? OnEntered;

        public override void OnActive(int iFromStateID, FSMChangeStateParam param)
        {
            base.OnActive(iFromStateID, param);
            heard.Add($"{name} from {iFromStateID} with {mParams.floatVal1}");
            OnEntered?.Invoke();
        }

        public override void OnExit(int iToStateID)
        {
            base.OnExit(iToStateID);
            heard.Add($"{name} to {iToStateID}");
        }

        public override void Update(float dt) => heard.Add($"{name} {mAgent} {dt}");
        public override bool CanChange(int iToStateID) => !Refuses;
        public override void Destroy() => heard.Add($"{name} ends");
    }
}
