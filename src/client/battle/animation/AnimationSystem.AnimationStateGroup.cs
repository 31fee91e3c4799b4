using Trelm.Foundation;

namespace Trelm.Battle;

public sealed partial class AnimationSystem
{
    /// <summary>Enters one of several states, chosen at random each time.</summary>
    public sealed class AnimationStateGroup : AnimationState
    {
        readonly Func<CombatUnitDataProxy, int>[] clips;
        readonly Func<CombatUnitDataProxy, List<float>?>? configured;
        readonly float[] usual;

        int[] members;
        float[] increaseWeights;

        /// <param name="clips">Return the clips of the states to choose from.</param>
        /// <param name="usual">
        /// The default probabilities as running totals: each value includes the ones before it, and the last is 1.
        /// </param>
        /// <param name="configured">
        /// Returns the probabilities that a unit's model defines itself, also as running totals. A list that is too short is ignored.
        /// </param>
        public AnimationStateGroup(Func<CombatUnitDataProxy, int>[] clips, float[] usual, Func<CombatUnitDataProxy, List<float>?>? configured = null) : base(null, isLoop: true, 0f)
        {
            (this.clips, this.usual, this.configured) = (clips, usual, configured);
            (members, increaseWeights) = (new int[clips.Length], new float[clips.Length]);
        }

        /// <summary>Compares two running totals of probabilities.</summary>
        public static int Comparator(float left, float right) => left < right ? -1 : left > right ? 1 : 0;

        /// <summary>Returns a random index. The list contains the probability of each index as running totals.</summary>
        public static int Draw(IReadOnlyList<float> increaseWeights)
        {
            var drawn = RandTool.RandRangeFloat(0f, 1f);
            var slot = 0;
            while (slot < increaseWeights.Count - 1 && Comparator(increaseWeights[slot], drawn) < 0) slot++;
            return slot;
        }

        public override AnimationState Copy()
        {
            var copy = (AnimationStateGroup)base.Copy();
            (copy.members, copy.increaseWeights) = (new int[members.Length], new float[members.Length]);
            return copy;
        }

        public override void ReBind(AnimationSystem system)
        {
            base.ReBind(system);
            var mesh = system._bindedCombatUnit.MeshDataProxy;
            var own = configured?.Invoke(mesh);
            for (var i = 0; i < members.Length; i++)
            {
                members[i] = system.GetAnimationStateIdx(clips[i](mesh));
                increaseWeights[i] = own?.Count >= members.Length ? own[i] : usual[i];
            }
        }

        public override void OnEnter(AnimationSystem system) => system.SetCurAnimationState(system._animationStates[members[Draw(increaseWeights)]]);
    }
}
