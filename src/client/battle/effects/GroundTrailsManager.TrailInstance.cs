namespace Trelm.Battle;

public sealed partial class GroundTrailsManager
{
    /// <summary>The track of one figure.</summary>
    public sealed class TrailInstance
    {
        /// <summary>So many steps at once are a jump.</summary>
        const float Jump = 5f;

        static readonly ShaderProperty width = "_Width";

        /// <summary>Length of a step, and how far the picture moves on with it.</summary>
        public float m_trackingStepLength = 1f, m_texCoordStep = 0.2f;

        readonly TrailObject tracks;
        readonly float halfWidth;

        /// <summary>The pairs of points that are laid, oldest first, and places for more.</summary>
        readonly Queue<(int Place, float Time)> laid = new(TrailObject.GroupSize);
        readonly Queue<int> spare = new(TrailObject.GroupSize);
        readonly List<int> groups = new(4);
        Vector3 lastPosition;
        float lastU;

        /// <summary>-1 where the next pair begins a track.</summary>
        int last = -1;

        public TrailInstance(Material material, Vector3 position, Quaternion rotation)
        {
            tracks = instance.GetTrailObj(material);
            halfWidth = (material.Has(width) ? material.GetFloat(width) : 1f) / 2f;
            lastPosition = position;
        }

        /// <param name="isBreak">The track begins anew here.</param>
        public void UpdatePosition(Vector3 position, Quaternion rotation, bool isBreak)
        {
            var distance = Vector3.Distance(position, lastPosition);
            isBreak |= distance >= Jump * m_trackingStepLength;
            if (isBreak) BreakTrails();
            if (distance < m_trackingStepLength) return;
            ReuseFaded();
            var u = isBreak ? RandomSource.Value : lastU + m_texCoordStep * distance / m_trackingStepLength;
            (lastPosition, lastU) = (position, u);
            if (!TakePlace(out var place))
            {
                last = -1;
                return;
            }
            var side = (rotation.Right() with { Y = 0f }).Normalised() * halfWidth;
            tracks.Add(place, last, position + side, position - side, u);
            laid.Enqueue((place, Clock.GameTime));
            last = place;
        }

        /// <summary>The track ends and fades.</summary>
        public void BreakTrails()
        {
            foreach (var (place, _) in laid) tracks.End(place);
            foreach (var group in groups) tracks.ReturnFaded(group);
            laid.Clear();
            spare.Clear();
            groups.Clear();
            last = -1;
        }

        void ReuseFaded()
        {
            while (laid.Count > 2 && laid.Peek().Time < Clock.GameTime - tracks.LifeTime - tracks.FadeTime) ReuseOldest();
        }

        void ReuseOldest()
        {
            spare.Enqueue(laid.Dequeue().Place);
            tracks.Cut(laid.Peek().Place);
        }

        /// <summary>False for a new track where all places are taken.</summary>
        bool TakePlace(out int place)
        {
            if (spare.Count == 0)
            {
                var first = tracks.TakeGroup();
                if (first >= 0)
                {
                    groups.Add(first);
                    for (var i = 0; i < TrailObject.GroupSize; i++) spare.Enqueue(first + i);
                }
                else if (laid.Count > 1) ReuseOldest();
            }
            return spare.TryDequeue(out place);
        }
    }
}
