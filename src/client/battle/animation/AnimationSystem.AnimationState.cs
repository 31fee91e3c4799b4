namespace Trelm.Battle;

public sealed partial class AnimationSystem
{
    /// <summary>A clip, and what may follow it.</summary>
    public class AnimationState
    {
        /// <summary>Its place in the machine's list.</summary>
        public int index;

        /// <summary>-1 where the mesh lacks the clip.</summary>
        public int animIndex { get; protected set; } = -1;

        /// <summary>Seconds since it was entered.</summary>
        public float PastTime { get; protected set; }

        public virtual void ReBind(AnimationSystem system) { }
        public virtual void OnEnter(AnimationSystem system) { }
        public virtual void OnExit(AnimationSystem system) { }
    }
}
