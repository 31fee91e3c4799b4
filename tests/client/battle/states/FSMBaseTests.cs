using Trelm.Battle;

namespace Trelm.Tests.Battle;

/// <summary>Tests the state machine with three states that record the calls of their methods.</summary>
public class FSMBaseTests
{
    enum StateId { Calm, Angry, Stubborn }

    /// <summary>The object whose state the machine controls. In these tests, it is only a name.</summary>
    const string Agent = "dog";

    readonly List<string> calls = [];
    readonly FSMBase<string> machine = new();
    readonly RecordingState calm, angry;

    /// <summary>A state that refuses to change to another state.</summary>
    readonly RecordingState stubborn;

    /// <summary>Creates a state machine with the three states, whose ids are 0 to 2.</summary>
    public FSMBaseTests()
    {
        calm = new(calls, "Calm");
        angry = new(calls, "Angry");
        stubborn = new(calls, "Stubborn") { Refuses = true };
        machine.AddState(0, calm);
        machine.AddState(1, angry);
        machine.AddState(2, stubborn);
        machine.SetAgent(Agent);
    }

    [Fact]
    public void Change_leaves_the_old_state_and_enters_the_new_one_with_its_parameters()
    {
        // The first change has no previous state. This is passed as the id 0, which is also that of the calm state.
        machine.ChangeState(StateId.Calm, new() { floatVal1 = 1f });
        machine.ChangeState(StateId.Angry, new() { floatVal1 = 2f });
        machine.Update(0.5f);
        Assert.Equal(
            ["enter Calm from Calm with 1", "leave Calm for Angry", "enter Angry from Calm with 2", $"update Angry {Agent} by 0.5"],
            calls);
        Assert.True(angry.IsActive() && !calm.IsActive());
    }

    [Fact]
    public void Change_to_the_current_state_enters_it_again_without_leaving_it()
    {
        // The first state has no previous one, so InitState passes the state itself instead.
        machine.InitState(StateId.Stubborn);
        Assert.True(machine.ChangeState(stubborn, new() { floatVal1 = 3f }));
        Assert.Equal(["enter Stubborn from Stubborn", "enter Stubborn from Stubborn with 3"], calls);
    }

    [Fact]
    public void State_that_refuses_changes_stays_until_the_machine_is_initialised_again()
    {
        machine.InitState(StateId.Stubborn);
        Assert.False(machine.ChangeState(calm, default));
        Assert.Equal(((int)StateId.Stubborn, true), (machine.CurStateID, stubborn.IsActive()));
        machine.InitState(StateId.Calm);
        // InitState has no previous state, so it passes the new state itself as the previous one. The stubborn state was not left: the
        // machine has not called its OnExit.
        Assert.Equal(["enter Stubborn from Stubborn", "enter Calm from Calm"], calls);
        Assert.False(stubborn.IsActive());
    }

    [Fact]
    public void Released_machine_destroys_its_states_and_has_no_agent()
    {
        machine.InitState(StateId.Calm);
        calls.Clear();
        machine.Reset();
        Assert.Equal(["destroy Calm", "destroy Angry", "destroy Stubborn"], calls);
        Assert.Null(machine.mAgent);
    }

    [Fact]
    public void Change_that_is_requested_while_a_state_is_entered_wins()
    {
        // The angry state requests the stubborn one while it is entered.
        machine.InitState(StateId.Calm);
        angry.OnEntered = () => machine.ChangeState(StateId.Stubborn);
        machine.ChangeState(StateId.Angry);
        Assert.Equal(stubborn, machine.GetCurrentState());
        string[] expectedCalls =
        [
            "enter Calm from Calm",     // The first state has no previous one, so it is passed itself instead.
            "leave Calm for Angry", "enter Angry from Calm",
            "leave Angry for Stubborn", "enter Stubborn from Angry",
        ];
        Assert.Equal(expectedCalls, calls);
    }

    [Fact]
    public void Unknown_states_are_logged_and_change_nothing()
    {
        List<string> errors = [];
        void Listen(string text, string trace, LogKind kind) => errors.Add(text);
        Log.Entry += Listen;
        // The state machine has only the states 0 to 2, of which 0 is the calm one. Each of the three calls with another id logs an error.
        const int Unknown = 7;
        machine.InitState(Unknown);
        machine.ChangeState(0);
        machine.ChangeState(Unknown);
        Assert.Null(machine.GetState(Unknown));
        // The id 0 is already taken, so this state is ignored, without an error.
        machine.AddState(0, new RecordingState(calls, "Another"));
        Log.Entry -= Listen;
        Assert.Equal((calm, calm), (machine.GetCurrentState(), machine.GetState(0)));
        Assert.Collection(
            errors,
            text => Assert.Contains("状态机初始化没有该状态", text),      // InitState: "The state machine has no such state to start with."
            text => Assert.Contains("状态机没有该状态", text),            // ChangeState: "The state machine has no such state."
            text => Assert.Contains($"iStateID: {Unknown}", text));     // GetState
    }

    /// <summary>A state that adds each call of its methods to a list.</summary>
    sealed class RecordingState(List<string> calls, string name) : FSMStateBase<string>
    {
        public bool Refuses;
        public Action? OnEntered;

        public override void OnActive(int iFromStateID, FSMChangeStateParam param)
        {
            base.OnActive(iFromStateID, param);
            var parameter = mParams.floatVal1 == 0f ? "" : $" with {mParams.floatVal1}";
            calls.Add($"enter {name} from {(StateId)iFromStateID}{parameter}");
            OnEntered?.Invoke();
        }

        public override void OnExit(int iToStateID)
        {
            base.OnExit(iToStateID);
            calls.Add($"leave {name} for {(StateId)iToStateID}");
        }

        public override void Update(float dt) => calls.Add($"update {name} {mAgent} by {dt}");
        public override bool CanChange(int iToStateID) => !Refuses;
        public override void Destroy() => calls.Add($"destroy {name}");
    }
}
