namespace Trelm.Battle;

public sealed partial class GroundTrailsManager
{
    /// <summary>The track of one figure.</summary>
    public sealed class TrailInstance
    {
        /// <summary>Length of a step, and how far the picture moves on with it.</summary>
        public float m_trackingStepLength = 1f, m_texCoordStep = 0.2f;

        public TrailInstance(Material material, Vector3 position, Quaternion rotation) { }

        /// <param name="isBreak">The track begins anew here.</param>
        public void UpdatePosition(Vector3 position, Quaternion rotation, bool isBreak) { }

        /// <summary>The track ends and fades.</summary>
        public void BreakTrails() { }
    }
}
