namespace Trelm.Battle;

public sealed partial class AnimationSystem
{
    /// <summary>
    /// A state of an <see cref="AnimationSystem"/>. It plays one animation clip until a transition leads to another state. All copies of a
    /// state share its transitions and callbacks.
    /// </summary>
    public class AnimationState
    {
        /// <summary>The transitions in order of priority. The first one whose condition is true is taken.</summary>
        readonly List<AnimationTransition> transitions = new(2);
        readonly Func<CombatUnitDataProxy, int>? clip;
        readonly bool isLoop;
        readonly float transitionDuration;

        // An event is a callback that runs once in each visit to this state, see CreateAnimationEvent.
        Func<InstancedCombatUnit, float>? eventTimer;
        Action<AnimationSystem>? eventHandler;
        bool isEventFired;
        float eventLeftTime;

        /// <summary>Index of this state in the state machine.</summary>
        public int index;

        /// <param name="clip">Returns the index of the clip in the model of a figure.</param>
        /// <param name="transitionDuration">Seconds of the fade from the previous clip.</param>
        public AnimationState(Func<CombatUnitDataProxy, int>? clip, bool isLoop, float transitionDuration)
        {
            this.clip = clip;
            this.isLoop = isLoop;
            this.transitionDuration = transitionDuration;
        }

        /// <summary>Called when this state is entered.</summary>
        public Action<InstancedCombatUnit>? actionEnter { get; init; }

        /// <summary>Called when this state is left.</summary>
        public Action<InstancedCombatUnit>? actionExit { get; init; }

        /// <summary>Position in the clip at which it starts, from 0 to 1. Above 0, the clip starts without a fade.</summary>
        public float startPercent { get; set; }

        /// <summary>Index of the clip, or -1 when the figure's model does not have it.</summary>
        public int animIndex { get; private set; } = -1;

        /// <summary>Seconds since this state was entered.</summary>
        public float PastTime { get; private set; }

        /// <summary>Adds a transition that is taken when its condition is true.</summary>
        /// <param name="checker">The condition. It may also change the figure, for instance to end a shot.</param>
        public AnimationState AddTransition(Func<AnimationSystem, bool> checker, AnimationState target)
        {
            transitions.Add(new(checker, target.index));
            return this;
        }

        /// <summary>Sets a callback that runs once after each time the state is entered.</summary>
        /// <param name="timer">Returns the seconds until the callback runs.</param>
        public AnimationState CreateAnimationEvent(Func<InstancedCombatUnit, float> timer, Action<AnimationSystem> handler)
        {
            eventTimer = timer;
            eventHandler = handler;
            return this;
        }

        /// <summary>Copies this state for another state machine.</summary>
        public virtual AnimationState Copy() => (AnimationState)MemberwiseClone();

        /// <summary>Looks up the clip again. Called when the state machine gets another figure, or the figure another model.</summary>
        public virtual void ReBind(AnimationSystem system) => animIndex = clip?.Invoke(system._bindedCombatUnit.MeshDataProxy) ?? -1;

        /// <summary>Starts the clip of this state, and the time until its callback.</summary>
        public virtual void OnEnter(AnimationSystem system)
        {
            eventLeftTime = eventTimer?.Invoke(system._bindedCombatUnit) ?? 0f;
            PastTime = 0f;
            isEventFired = false;
            actionEnter?.Invoke(system._bindedCombatUnit);
            Play(system);
        }

        /// <summary>Starts the clip of this state.</summary>
        internal void Play(AnimationSystem system)
        {
            if (startPercent > 0f) system.PlayAnimationPercent(animIndex, isLoop, startPercent, speedScale: 1f);
            else system.PlayAnimation(animIndex, isLoop, transitionDuration, speedScale: 1f);
        }

        public virtual void OnExit(AnimationSystem system) => actionExit?.Invoke(system._bindedCombatUnit);

        /// <summary>Runs the callback if it is due, and then takes the first transition whose condition is true.</summary>
        public void OnUpdate(AnimationSystem system, float dt)
        {
            PastTime += dt;
            if (IsEventDue(dt))
            {
                isEventFired = true;
                eventHandler!(system);
                // The callback may fire a shot that ends the battle, which releases this figure and its state machine.
                if (system._curAnimationState != this) return;
            }
            foreach (var (isConditionMet, targetIndex) in transitions)
            {
                if (!isConditionMet(system)) continue;
                system.SetCurAnimationState(system._animationStates[targetIndex]);
                return;
            }
        }

        /// <summary>Counts down the time until the callback, and returns whether it has to run now.</summary>
        bool IsEventDue(float dt)
        {
            if (eventHandler is null || isEventFired) return false;
            eventLeftTime -= dt;
            return eventLeftTime < 0f;
        }

        readonly record struct AnimationTransition(Func<AnimationSystem, bool> Checker, int TargetStateIdx);
    }
}
