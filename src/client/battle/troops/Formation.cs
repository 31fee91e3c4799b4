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

    /// <summary>Smallest difference between two rings, as a part of the figure's size, and distance between two neighbours.</summary>
    const float RingStep = 0.2f, Gap = 0.01f;

    readonly List<CombatUnitSizeData> unitSizeDatas = new(32);

    /// <summary>
    /// Distance from the middle to the far end of each place that is taken, sorted. The next ring is tried right behind such an end.
    /// </summary>
    readonly List<float> searchRadius = new(32);

    /// <summary>For each size of figure, the radius below which all rings are full.</summary>
    readonly Dictionary<float, float> full = [];

    public void Clear()
    {
        unitSizeDatas.Clear();
        searchRadius.Clear();
        full.Clear();
    }

    public void Take(Vector3 place, float size)
    {
        unitSizeDatas.Add(new(place, size));
        var end = place.XZ().Length() + size;
        var at = searchRadius.BinarySearch(end);
        searchRadius.Insert(at < 0 ? ~at : at, end);
        // The new place makes new rings possible, right behind it. Rings from there on have to be tried again for figures of every size.
        foreach (var other in full.Keys) full[other] = MathF.Min(full[other], end + other + Gap);
    }

    /// <summary>
    /// Finds and takes the next free place for a figure. Returns the middle when no ring has room, as for the first figure.
    /// </summary>
    public Vector3 FindPlace(float size)
    {
        var (place, last, known) = (Vector3.Zero, 0f, full.GetValueOrDefault(size));
        foreach (var end in searchRadius)
        {
            var radius = end + size + Gap;
            if (radius - last < RingStep * size) continue;
            last = radius;
            if (radius >= known && TryGetNotOverlapPos(radius, size, out place)) break;
        }
        full[size] = last;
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
            if (Vector2.Distance(unitSizeDatas[i].pos.XZ(), place.XZ()) < unitSizeDatas[i].sizeVal + size) return true;
        return false;
    }
}
