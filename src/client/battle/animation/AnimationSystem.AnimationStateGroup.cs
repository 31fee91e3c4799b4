using Trelm.Foundation;

namespace Trelm.Battle;

public sealed partial class AnimationSystem
{
    /// <summary>
    /// A state that plays no clip itself. When it is entered, it changes at once to one of several states, chosen at random.
    /// </summary>
    public sealed class AnimationStateGroup : AnimationState
    {
        /// <summary>For each state to choose from, a function that returns its clip for a model.</summary>
        readonly Func<CombatUnitDataProxy, int>[] clips;

        /// <summary>Returns the probabilities that a model defines itself. Null if all models use the default ones.</summary>
        readonly Func<CombatUnitDataProxy, List<float>?>? customWeights;

        /// <summary>The default probabilities of the clips, as running totals: each value includes the ones before it.</summary>
        readonly float[] defaultWeights;

        /// <summary>For each clip, the index of the state that plays it.</summary>
        int[] stateIndices;

        /// <summary>
        /// The probabilities of the clips for the current model, as running totals: each value includes the ones before it.
        /// </summary>
        float[] cumulativeWeights;

        /// <param name="clips">Return the clips of the states to choose from.</param>
        /// <param name="defaultWeights">
        /// The default probabilities as running totals: each value includes the ones before it, and the last is 1.
        /// </param>
        /// <param name="customWeights">
        /// Returns the probabilities that a figure's model defines itself, also as running totals. A list that is too short is ignored.
        /// </param>
        public AnimationStateGroup(
            Func<CombatUnitDataProxy, int>[] clips, float[] defaultWeights, Func<CombatUnitDataProxy, List<float>?>? customWeights = null)
            : base(clip: null, isLoop: true, transitionDuration: 0f)
        {
            this.clips = clips;
            this.defaultWeights = defaultWeights;
            this.customWeights = customWeights;
            stateIndices = new int[clips.Length];
            cumulativeWeights = new float[clips.Length];
        }

        /// <summary>Compares two numbers: returns -1 when the left one is lower, 1 when it is higher, and otherwise 0.</summary>
        public static int Comparator(float left, float right)
        {
            if (left < right) return -1;
            return left > right ? 1 : 0;
        }

        /// <summary>Chooses a random index. The result is the first one whose value is not below a random number from 0 to 1.</summary>
        /// <param name="cumulativeWeights">The probabilities as running totals: each value includes the ones before it.</param>
        public static int Draw(IReadOnlyList<float> cumulativeWeights)
        {
            var randomValue = RandTool.RandRangeFloat(0f, 1f);
            var index = 0;
            while (index < cumulativeWeights.Count - 1 && Comparator(cumulativeWeights[index], randomValue) < 0) index++;
            return index;
        }

        /// <summary>Copies this state with arrays of its own, because their values depend on the figure.</summary>
        public override AnimationState Copy()
        {
            var copy = (AnimationStateGroup)base.Copy();
            copy.stateIndices = new int[stateIndices.Length];
            copy.cumulativeWeights = new float[cumulativeWeights.Length];
            return copy;
        }

        /// <summary>Finds the states to choose from, and their probabilities, for the model of a figure.</summary>
        public override void ReBind(AnimationSystem system)
        {
            base.ReBind(system);
            var mesh = system._bindedCombatUnit.MeshDataProxy;
            var meshWeights = customWeights?.Invoke(mesh);
            var hasMeshWeights = meshWeights?.Count >= clips.Length;
            // The weights of the model and the default ones already are running totals, such as 0.2, 0.7 and 1.
            for (var i = 0; i < clips.Length; i++)
            {
                var clip = clips[i](mesh);
                stateIndices[i] = system.GetAnimationStateIdx(clip);
                cumulativeWeights[i] = hasMeshWeights ? meshWeights![i] : defaultWeights[i];
            }
        }

        /// <summary>Chooses one of the states and enters it.</summary>
        public override void OnEnter(AnimationSystem system)
        {
            var stateIndex = stateIndices[Draw(cumulativeWeights)];
            system.SetCurAnimationState(system._animationStates[stateIndex]);
        }
    }
}
