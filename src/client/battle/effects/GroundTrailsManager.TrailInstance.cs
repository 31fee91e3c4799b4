namespace Trelm.Battle;

public sealed partial class GroundTrailsManager
{
    /// <summary>
    /// The track that one figure leaves on the ground, as a line of connected points. The mesh of <see cref="TrailObject"/> contains the
    /// tracks of many figures, so each track has to reserve places there for its points.
    /// </summary>
    public sealed class TrailInstance
    {
        /// <summary>A movement of at least this many step lengths at once counts as a jump, which interrupts the track.</summary>
        const float JumpSteps = 5f;

        static readonly ShaderProperty width = "_Width";

        /// <summary>A new point is added when the figure has moved by this distance.</summary>
        public float m_trackingStepLength = 1f;

        /// <summary>The part of the texture's length that covers one <see cref="m_trackingStepLength"/> of the track.</summary>
        public float m_texCoordStep = 0.2f;

        /// <summary>The mesh in which the track is drawn.</summary>
        readonly TrailObject tracks;

        /// <summary>Half the width of the track.</summary>
        readonly float halfWidth;

        /// <summary>The points of the track, oldest first: the place of each in the mesh, and the time at which it was added.</summary>
        readonly Queue<(int Place, float Time)> points = new(TrailObject.GroupSize);

        /// <summary>Places in the mesh that are reserved for the next points of the track.</summary>
        readonly Queue<int> unusedPlaces = new(TrailObject.GroupSize);

        /// <summary>
        /// The groups of places that the track has reserved in the mesh. A place holds the vertices of one point, and a group has
        /// <see cref="TrailObject.GroupSize"/> places. Each group is stored as the index of its first place.
        /// </summary>
        readonly List<int> reservedGroups = new(4);

        /// <summary>Position of the newest point.</summary>
        Vector3 lastPosition;

        /// <summary>Texture coordinate of the newest point, along the track.</summary>
        float lastU;

        /// <summary>Place of the newest point, or -1 when the next point starts a new track.</summary>
        int lastPlace = -1;

        /// <summary>Creates a track without points.</summary>
        /// <param name="position">Position of the figure, from which the distance to the first point is measured.</param>
        /// <param name="rotation">Not used.</param>
        public TrailInstance(Material material, Vector3 position, Quaternion rotation)
        {
            tracks = instance.GetTrailObj(material);
            halfWidth = (material.Has(width) ? material.GetFloat(width) : 1f) / 2f;
            lastPosition = position;
        }

        /// <summary>Adds a point to the track if the figure has moved far enough since the last one.</summary>
        /// <param name="isBreak">
        /// True to end the current track. The next point, which follows when the figure has moved far enough, starts a new one.
        /// </param>
        public void UpdatePosition(Vector3 position, Quaternion rotation, bool isBreak)
        {
            var distance = Vector3.Distance(position, lastPosition);
            // A figure that has jumped to another place leaves no track on the way.
            isBreak |= distance >= JumpSteps * m_trackingStepLength;
            if (isBreak) BreakTrails();
            if (distance < m_trackingStepLength) return;
            ReuseFaded();
            // After a jump, the new track begins anywhere in the texture, so that not all tracks look the same.
            var u = isBreak ? RandomSource.Value : lastU + m_texCoordStep * distance / m_trackingStepLength;
            lastPosition = position;
            lastU = u;
            if (!TryTakePlace(out var place))
            {
                // The mesh is full, so this point is left out, and the next one starts a new track.
                lastPlace = -1;
                return;
            }
            var toRightSide = (rotation.Right() with { Y = 0f }).Normalised() * halfWidth;
            tracks.Add(place, lastPlace, position + toRightSide, position - toRightSide, u);
            points.Enqueue((place, Clock.GameTime));
            lastPlace = place;
        }

        /// <summary>Ends the track, which then fades out.</summary>
        public void BreakTrails()
        {
            foreach (var (place, _) in points) tracks.StartFading(place);
            // The mesh keeps these places until the points there have faded. Then other tracks can use them.
            foreach (var firstPlace in reservedGroups) tracks.ReleaseWhenFaded(firstPlace);
            points.Clear();
            unusedPlaces.Clear();
            reservedGroups.Clear();
            lastPlace = -1;
        }

        /// <summary>Removes the points that have completely faded, so that their places in the mesh can be used again.</summary>
        void ReuseFaded()
        {
            var fadedBefore = Clock.GameTime - tracks.LifeTime - tracks.FadeTime;
            // The two newest points stay, even when they have faded: they form the part of the track to which the next point is connected.
            while (points.Count > 2 && points.Peek().Time < fadedBefore) ReuseOldest();
        }

        /// <summary>Removes the oldest point and keeps its place in the mesh for a new one.</summary>
        void ReuseOldest()
        {
            unusedPlaces.Enqueue(points.Dequeue().Place);
            // The next point was connected to the removed one, so remove this part of the track.
            tracks.RemoveQuad(points.Peek().Place);
        }

        /// <summary>
        /// Gets a place in the mesh for the next point. When there is no unused one, the track reserves another group of places. If the
        /// mesh is full, the oldest point of this track is replaced.
        /// </summary>
        /// <returns>False when the mesh is full and this track has no point that could be replaced.</returns>
        bool TryTakePlace(out int place)
        {
            if (unusedPlaces.Count == 0)
            {
                var firstPlace = tracks.TakeGroup();
                if (firstPlace >= 0)
                {
                    reservedGroups.Add(firstPlace);
                    for (var i = 0; i < TrailObject.GroupSize; i++) unusedPlaces.Enqueue(firstPlace + i);
                }
                // Keep the newest point, because the next one is connected to it.
                else if (points.Count > 1) ReuseOldest();
            }
            return unusedPlaces.TryDequeue(out place);
        }
    }
}
