using Trelm.Battle;

namespace Trelm.Tests.Battle;

/// <summary>Tests the state machine with three states that record the calls of their methods.</summary>
public class FSMBaseTests
{
    enum StateId { Calm, Angry, Stubborn }

    readonly List<string> calls = [];
    readonly FSMBase<string> machine = new();
    readonly RecordingState calm, angry;

    /// <summary>A state that refuses to change to another state.</summary>
    readonly RecordingState stubborn;

    /// <summary>Creates a state machine for a dog with the three states, whose ids are 0 to 2.</summary>
    public FSMBaseTests()
    {
        calm = new(calls, "calm");
        angry = new(calls, "angry");
        stubborn = new(calls, "stubborn") { Refuses = true };
        machine.AddState(0, calm);
        machine.AddState(1, angry);
        machine.AddState(2, stubborn);
        machine.SetAgent("dog");
    }

    [Fact]
    public void Change_leaves_the_old_state_and_enters_the_new_one_with_its_parameters()
    {
        // The first change has no previous state, which is passed as 0. This is also the id of the calm state.
        machine.ChangeState(StateId.Calm, new() { floatVal1 = 1f });
        machine.ChangeState(StateId.Angry, new() { floatVal1 = 2f });
        machine.Update(0.5f);
        Assert.Equal(
            ["enter calm from state 0 with 1", "leave calm for state 1", "enter angry from state 0 with 2", "update angry dog by 0.5"],
            calls);
        Assert.True(angry.IsActive() && !calm.IsActive());
    }

    [Fact]
    public void Change_to_the_current_state_enters_it_again_without_leaving_it()
    {
        // The first state has no previous one, so InitState passes its own id instead.
        machine.InitState(StateId.Stubborn);
        Assert.True(machine.ChangeState(stubborn, new() { floatVal1 = 3f }));
        Assert.Equal(["enter stubborn from state 2 with 0", "enter stubborn from state 2 with 3"], calls);
    }

    [Fact]
    public void State_that_refuses_changes_stays_until_the_machine_is_initialised_again()
    {
        machine.InitState(StateId.Stubborn);
        Assert.False(machine.ChangeState(calm, default));
        Assert.Equal((2, true), (machine.CurStateID, stubborn.IsActive()));
        machine.InitState(StateId.Calm);
        // The machine has not called OnExit of the stubborn state.
        Assert.Equal(["enter stubborn from state 2 with 0", "enter calm from state 0 with 0"], calls);
        Assert.False(stubborn.IsActive());
    }

    [Fact]
    public void Released_machine_destroys_its_states_and_has_no_agent()
    {
        machine.InitState(StateId.Calm);
        calls.Clear();
        machine.Reset();
        Assert.Equal(["destroy calm", "destroy angry", "destroy stubborn"], calls);
        Assert.Null(machine.mAgent);
    }

    [Fact]
    public void Change_that_is_requested_while_a_state_is_entered_wins()
    {
        // The ids of the states are 0 (calm), 1 (angry) and 2 (stubborn). The angry state requests the stubborn one while it is entered.
        machine.InitState(StateId.Calm);
        angry.OnEntered = () => machine.ChangeState(StateId.Stubborn);
        machine.ChangeState(StateId.Angry);
        Assert.Equal(stubborn, machine.GetCurrentState());
        string[] expectedCalls =
        [
            "enter calm from state 0 with 0",
            "leave calm for state 1", "enter angry from state 0 with 0",
            "leave angry for state 2", "enter stubborn from state 1 with 0",
        ];
        Assert.Equal(expectedCalls, calls);
    }

    [Fact]
    public void Unknown_states_are_logged_and_change_nothing()
    {
        List<string> errors = [];
        void Listen(string text, string trace, LogKind kind) => errors.Add(text);
        Log.Entry += Listen;
        // The state machine has only the states 0 to 2. Of the following calls, only the second one changes the state.
        const int Unknown = 7;
        machine.InitState(Unknown);
        machine.ChangeState(0);
        machine.ChangeState(Unknown);
        Assert.Null(machine.GetState(Unknown));
        // The id 0 is already taken, so this state is ignored.
        machine.AddState(0, new RecordingState(calls, "another"));
        Log.Entry -= Listen;
        Assert.Equal((calm, calm), (machine.GetCurrentState(), machine.GetState(0)));
        Assert.Collection(
            errors,
            text => Assert.Contains("状态机初始化没有该状态", text),
            text => Assert.Contains("状态机没有该状态", text),
            text => Assert.Contains("iStateID: 7", text));
    }

    /// <summary>A state that adds each call of its methods to a list.</summary>
    sealed class RecordingState(List<string> calls, string name) : FSMStateBase<string>
    {
        public bool Refuses;
        public Action? OnEntered;

        public override void OnActive(int iFromStateID, FSMChangeStateParam param)
        {
            base.OnActive(iFromStateID, param);
            calls.Add($"enter {name} from state {iFromStateID} with {mParams.floatVal1}");
            OnEntered?.Invoke();
        }

        public override void OnExit(int iToStateID)
        {
            base.OnExit(iToStateID);
            calls.Add($"leave {name} for state {iToStateID}");
        }

        public override void Update(float dt) => calls.Add($"update {name} {mAgent} by {dt}");
        public override bool CanChange(int iToStateID) => !Refuses;
        public override void Destroy() => calls.Add($"destroy {name}");
    }
}
