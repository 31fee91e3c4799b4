namespace Trelm.Battle;

public sealed partial class AnimationSystem
{
    /// <summary>A clip, and what may follow it. All machines of a kind share its transitions and functions.</summary>
    public class AnimationState
    {
        /// <summary>In the order of their priority.</summary>
        readonly List<AnimationTransition> transitions = new(2);
        readonly Func<CombatUnitDataProxy, int>? clip;
        readonly bool isLoop;
        readonly float transitionDuration;

        Func<InstancedCombatUnit, float>? eventTimer;
        Action<AnimationSystem>? eventHandler;
        bool isEventFired;
        float eventLeftTime;

        /// <summary>Its place in the machine's list.</summary>
        public int index;

        /// <param name="clip">Finds the clip among those of a mesh.</param>
        /// <param name="transitionDuration">Seconds of the fade into it.</param>
        public AnimationState(Func<CombatUnitDataProxy, int>? clip, bool isLoop, float transitionDuration) =>
            (this.clip, this.isLoop, this.transitionDuration) = (clip, isLoop, transitionDuration);

        public Action<InstancedCombatUnit>? actionEnter { get; init; }
        public Action<InstancedCombatUnit>? actionExit { get; init; }

        /// <summary>Above 0 it jumps to this part of the clip, without a fade.</summary>
        public float startPercent { get; set; }

        /// <summary>-1 where the mesh lacks the clip.</summary>
        public int animIndex { get; private set; } = -1;

        /// <summary>Seconds since it was entered.</summary>
        public float PastTime { get; private set; }

        /// <summary>Another state follows once the guard says so; the guard may act on the figure before that.</summary>
        public AnimationState AddTransition(Func<AnimationSystem, bool> checker, AnimationState target)
        {
            transitions.Add(new(checker, target.index));
            return this;
        }

        /// <summary>Calls back once, some time after each entry.</summary>
        public AnimationState CreateAnimationEvent(Func<InstancedCombatUnit, float> timer, Action<AnimationSystem> handler)
        {
            (eventTimer, eventHandler) = (timer, handler);
            return this;
        }

        /// <summary>The same state for another machine.</summary>
        public virtual AnimationState Copy() => (AnimationState)MemberwiseClone();

        /// <summary>The machine has another figure, or its figure another mesh.</summary>
        public virtual void ReBind(AnimationSystem system) => animIndex = clip?.Invoke(system._bindedCombatUnit.MeshDataProxy) ?? -1;

        public virtual void OnEnter(AnimationSystem system)
        {
            (PastTime, isEventFired, eventLeftTime) = (0f, false, eventTimer?.Invoke(system._bindedCombatUnit) ?? 0f);
            actionEnter?.Invoke(system._bindedCombatUnit);
            Play(system);
        }

        internal void Play(AnimationSystem system)
        {
            if (startPercent > 0f) system.PlayAnimationPercent(animIndex, isLoop, startPercent, 1f);
            else system.PlayAnimation(animIndex, isLoop, transitionDuration, 1f);
        }

        public virtual void OnExit(AnimationSystem system) => actionExit?.Invoke(system._bindedCombatUnit);

        /// <summary>The event comes first, also in the step that leaves the state.</summary>
        public void OnUpdate(AnimationSystem system, float dt)
        {
            PastTime += dt;
            if (eventHandler is not null && !isEventFired && (eventLeftTime -= dt) < 0f)
            {
                isEventFired = true;
                eventHandler(system);
                // a shot may have released the figure, and the machine with it
                if (system._curAnimationState != this) return;
            }
            foreach (var (checker, target) in transitions)
            {
                if (!checker(system)) continue;
                system.SetCurAnimationState(system._animationStates[target]);
                return;
            }
        }

        readonly record struct AnimationTransition(Func<AnimationSystem, bool> Checker, int TargetStateIdx);
    }
}
