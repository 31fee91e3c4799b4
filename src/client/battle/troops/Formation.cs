namespace Trelm.Battle;

/// <summary>
/// Finds places for figures around the middle of their troop. Each figure gets a place on the smallest ring where it has enough room.
/// </summary>
sealed class Formation
{
    /// <summary>
    /// Degrees between the places that are tried on one ring, and the least difference between two rings, as a part of the figure's size.
    /// </summary>
    const int AngleStep = 8;

    /// <summary>Smallest difference between the radii of two rings, as a part of the figure's size.</summary>
    const float RingStep = 0.2f;

    /// <summary>Distance between the figures on a ring and those inside of it.</summary>
    const float Gap = 0.01f;

    readonly List<CombatUnitSizeData> unitSizeDatas = new(32);

    /// <summary>
    /// Distance from the middle to the far end of each place that is taken, sorted. The next ring is tried right behind such an end.
    /// </summary>
    readonly List<float> searchRadius = new(32);

    /// <summary>For each size of figure, the radius below which all rings are full.</summary>
    readonly Dictionary<float, float> fullRadiusBySize = [];

    public void Clear()
    {
        unitSizeDatas.Clear();
        searchRadius.Clear();
        fullRadiusBySize.Clear();
    }

    public void Take(Vector3 place, float size)
    {
        unitSizeDatas.Add(new(place, size));
        var outerEdge = place.XZ().Length() + size;
        var foundIndex = searchRadius.BinarySearch(outerEdge);
        searchRadius.Insert(foundIndex < 0 ? ~foundIndex : foundIndex, outerEdge);
        // The new place makes new rings possible, right behind it. Rings from there on have to be tried again for figures of every size.
        foreach (var otherSize in fullRadiusBySize.Keys)
        {
            var newRing = outerEdge + otherSize + Gap;
            fullRadiusBySize[otherSize] = MathF.Min(fullRadiusBySize[otherSize], newRing);
        }
    }

    /// <summary>
    /// Finds and takes the next free place for a figure. Returns the middle when no ring has room, as for the first figure.
    /// </summary>
    public Vector3 FindPlace(float size)
    {
        var place = Vector3.Zero;
        var lastRadius = 0f;
        var fullRadius = fullRadiusBySize.GetValueOrDefault(size);
        foreach (var outerEdge in searchRadius)
        {
            var radius = outerEdge + size + Gap;
            if (radius - lastRadius < RingStep * size) continue;
            lastRadius = radius;
            if (radius >= fullRadius && TryGetNotOverlapPos(radius, size, out place)) break;
        }
        fullRadiusBySize[size] = lastRadius;
        Take(place, size);
        return place;
    }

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

    /// <summary>Searches from the latest place back, as the latest ones are most likely to overlap.</summary>
    bool IsPosOverlapped(Vector3 place, float size)
    {
        for (var i = unitSizeDatas.Count - 1; i >= 0; i--)
        {
            var other = unitSizeDatas[i];
            if (Vector2.Distance(other.pos.XZ(), place.XZ()) < other.sizeVal + size) return true;
        }
        return false;
    }
}
