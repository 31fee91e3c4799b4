namespace Trelm.Battle;

/// <summary>Chooses a figure's clips by what the figure does. There is one prototype for each kind of figure, and pooled copies of it.</summary>
public sealed partial class AnimationSystem
{
    InstancedCombatUnit _bindedCombatUnit = null!;
    AnimationState? _curAnimationState;

    public InstancedCombatUnit BindUnit => _bindedCombatUnit;

    /// <summary>A machine for the figure, at the beginning of its kind's graph.</summary>
    public static AnimationSystem Create(InstancedCombatUnit unit) => new() { _bindedCombatUnit = unit };

    /// <summary>Gives the machine back to the pool of the kind that its figure is now.</summary>
    public static void Release(AnimationSystem? system) { }

    /// <summary>Once in each update of the figure, before its own state machine: what that sets is seen in the next one.</summary>
    public void OnUpdate(float dt) { }

    /// <summary>Enters the first state again.</summary>
    public void ResetAnimationState() { }

    public void SetCurAnimationState(AnimationState state) => _curAnimationState = state;

    public void PlayAnimation(int clip, bool looping, float transitionTime, float speedScale) { }
    public void PlayAnimationPercent(int clip, bool looping, float percent, float speedScale) { }

    /// <summary>The clip of the current state.</summary>
    public int GetCurAnimationStateIdx() => _curAnimationState?.animIndex ?? -1;

    /// <summary>Seconds since the current state was entered.</summary>
    public float GetCurAnimationStatePastTime() => _curAnimationState?.PastTime ?? 0f;
}
