using System.Runtime.InteropServices;

namespace Trelm.Battle;

/// <summary>
/// Arranges the figures of a troop around its middle, without overlaps. The places lie on rings around the middle, and each figure gets the
/// first free place on the smallest possible ring.
/// </summary>
/// <remarks>All places are offsets from the middle of the troop, and the size of a figure is its radius.</remarks>
sealed class Formation
{
    /// <summary>Degrees between the places that are tried on one ring.</summary>
    const int AngleStep = 8;

    /// <summary>The radii of two rings differ at least by this fraction of the figure's size.</summary>
    const float RingStep = 0.2f;

    /// <summary>Free space between a figure and those on the next smaller ring.</summary>
    const float Gap = 0.01f;

    /// <summary>The places that are taken.</summary>
    readonly List<CombatUnitSizeData> takenPlaces = new(32);

    /// <summary>
    /// The distance from the middle of the troop to the outer edge of each taken place, in ascending order. <see cref="FindPlace"/> tries
    /// a ring of places just outside of each edge.
    /// </summary>
    readonly List<float> outerEdges = new(32);

    /// <summary>
    /// For each size of figure, the radius of the last ring that was tried. Smaller rings have no room for this size, so they are skipped.
    /// </summary>
    readonly Dictionary<float, float> lastTriedRadiusBySize = [];

    public void Clear()
    {
        takenPlaces.Clear();
        outerEdges.Clear();
        lastTriedRadiusBySize.Clear();
    }

    /// <summary>Marks a place as taken.</summary>
    public void Take(Vector3 place, float size)
    {
        takenPlaces.Add(new(place, size));
        var outerEdge = place.XZ().Length() + size;
        // Keep the list sorted. BinarySearch returns the complement of the insertion index when the list does not contain the value.
        var foundIndex = outerEdges.BinarySearch(outerEdge);
        outerEdges.Insert(foundIndex < 0 ? ~foundIndex : foundIndex, outerEdge);
        // FindPlace tries rings around the middle, from the smallest to the largest. A figure can now also stand on a ring just outside of
        // this place. If the search for figures of a certain size is already past this ring, let it start there again. The loop may set the
        // values of existing keys, but must not add any keys.
        foreach (var otherSize in lastTriedRadiusBySize.Keys)
        {
            var newRing = outerEdge + otherSize + Gap;
            lastTriedRadiusBySize[otherSize] = MathF.Min(lastTriedRadiusBySize[otherSize], newRing);
        }
    }

    /// <summary>
    /// Finds a free place for a figure and marks it as taken. Returns the middle when there is no ring with room, which is also how the
    /// first figure gets its place.
    /// </summary>
    public Vector3 FindPlace(float size)
    {
        var place = Vector3.Zero;
        var lastRadius = 0f;
        var lastTriedRadius = lastTriedRadiusBySize.GetValueOrDefault(size);
        // Try a ring just outside of each figure that already has its place, from the middle outwards.
        foreach (var outerEdge in outerEdges)
        {
            var radius = outerEdge + size + Gap;
            var isTooCloseToLastRing = radius - lastRadius < RingStep * size;
            if (isTooCloseToLastRing) continue;
            lastRadius = radius;
            var isKnownToBeFull = radius < lastTriedRadius;
            if (isKnownToBeFull) continue;
            // This call sets the place to zero when the ring has no room. If this happens on all rings, the figure gets the middle.
            if (TryGetNotOverlapPos(radius, size, out place)) break;
        }
        // The next search for this size starts at the ring where this one has ended.
        lastTriedRadiusBySize[size] = lastRadius;
        Take(place, size);
        return place;
    }

    /// <summary>
    /// Looks for a free place on a ring. Returns false, and sets the place to zero, when the ring has no room for a figure of this size.
    /// </summary>
    bool TryGetNotOverlapPos(float radius, float size, out Vector3 place)
    {
        for (var angle = 0; angle < 360; angle += AngleStep)
        {
            var (sin, cos) = MathF.SinCos(angle * Maths.DegToRad);
            place = new(radius * sin, 0f, radius * cos);
            if (!IsPosOverlapped(place, size)) return true;
        }
        place = default;
        return false;
    }

    /// <summary>Returns true when a figure at this place would overlap a place that is already taken.</summary>
    bool IsPosOverlapped(Vector3 place, float size)
    {
        // PERF: Start with the places that were taken last, because they are the most likely ones to overlap. The span avoids copying each
        // place, which made large troops noticeably slower.
        var places = CollectionsMarshal.AsSpan(takenPlaces);
        for (var i = places.Length - 1; i >= 0; i--)
        {
            ref readonly var other = ref places[i];
            if (Vector2.Distance(other.pos.XZ(), place.XZ()) < other.sizeVal + size) return true;
        }
        return false;
    }
}
