namespace Trelm.Battle;

public sealed partial class AnimationSystem
{
    /// <summary>Stands for several states, one of which is drawn each time.</summary>
    public class AnimationStateGroup : AnimationState
    {
        /// <summary>For the search among summed weights; deaths are drawn by it, too.</summary>
        public static int Comparator(float left, float right) => left < right ? -1 : left > right ? 1 : 0;
    }
}
