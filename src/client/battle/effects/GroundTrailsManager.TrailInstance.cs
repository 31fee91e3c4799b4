namespace Trelm.Battle;

public sealed partial class GroundTrailsManager
{
    /// <summary>The track that one unit leaves on the ground.</summary>
    public sealed class TrailInstance
    {
        /// <summary>Number of step lengths from which a movement counts as a jump. The track is interrupted there.</summary>
        const float Jump = 5f;

        static readonly ShaderProperty width = "_Width";

        /// <summary>Distance between two points of the track, and how far the texture advances over this distance.</summary>
        public float m_trackingStepLength = 1f, m_texCoordStep = 0.2f;

        readonly TrailObject tracks;
        readonly float halfWidth;

        /// <summary>The points of the track, oldest first: the place of each in the mesh, and the time at which it was added.</summary>
        readonly Queue<(int Place, float Time)> laid = new(TrailObject.GroupSize);
        /// <summary>Places in the mesh that are reserved for the next points of the track.</summary>
        readonly Queue<int> spare = new(TrailObject.GroupSize);
        /// <summary>The first place of each group that the track has reserved.</summary>
        readonly List<int> groups = new(4);
        Vector3 lastPosition;
        float lastU;

        /// <summary>Place of the newest point, or -1 when the next point starts a new track.</summary>
        int last = -1;

        public TrailInstance(Material material, Vector3 position, Quaternion rotation)
        {
            tracks = instance.GetTrailObj(material);
            halfWidth = (material.Has(width) ? material.GetFloat(width) : 1f) / 2f;
            lastPosition = position;
        }

        /// <summary>Adds a point to the track if the unit has moved far enough.</summary>
        /// <param name="isBreak">True to end the current track and start a new one here.</param>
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

        /// <summary>Ends the track, which then fades out.</summary>
        public void BreakTrails()
        {
            foreach (var (place, _) in laid) tracks.End(place);
            foreach (var group in groups) tracks.ReturnFaded(group);
            laid.Clear();
            spare.Clear();
            groups.Clear();
            last = -1;
        }

        /// <summary>Makes the places of completely faded points available again.</summary>
        void ReuseFaded()
        {
            while (laid.Count > 2 && laid.Peek().Time < Clock.GameTime - tracks.LifeTime - tracks.FadeTime) ReuseOldest();
        }

        void ReuseOldest()
        {
            spare.Enqueue(laid.Dequeue().Place);
            tracks.Cut(laid.Peek().Place);
        }

        /// <summary>
        /// Gets a place in the mesh for the next point. If the mesh is full, the oldest point of this track gives up its place.
        /// </summary>
        /// <returns>False when the mesh is full and the track is too short to reuse a point.</returns>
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
