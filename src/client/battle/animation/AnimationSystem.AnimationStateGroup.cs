using Trelm.Foundation;

namespace Trelm.Battle;

public sealed partial class AnimationSystem
{
    /// <summary>Stands for several states, one of which is drawn each time.</summary>
    public sealed class AnimationStateGroup : AnimationState
    {
        readonly Func<CombatUnitDataProxy, int>[] clips;
        readonly Func<CombatUnitDataProxy, List<float>?>? configured;
        readonly float[] usual;

        int[] members;
        float[] increaseWeights;

        /// <param name="clips">Of its members.</param>
        /// <param name="usual">Summed weights: the last one is 1.</param>
        /// <param name="configured">Where a mesh may have weights of its own; a list that is too short doesn't count.</param>
        public AnimationStateGroup(Func<CombatUnitDataProxy, int>[] clips, float[] usual, Func<CombatUnitDataProxy, List<float>?>? configured = null) : base(null, isLoop: true, 0f)
        {
            (this.clips, this.usual, this.configured) = (clips, usual, configured);
            (members, increaseWeights) = (new int[clips.Length], new float[clips.Length]);
        }

        /// <summary>For the search among summed weights; deaths are drawn by it, too.</summary>
        public static int Comparator(float left, float right) => left < right ? -1 : left > right ? 1 : 0;

        /// <summary>Draws one of some summed weights.</summary>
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
