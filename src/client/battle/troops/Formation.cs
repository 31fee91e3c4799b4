namespace Trelm.Battle;

/// <summary>Finds figures their places, seen from the middle of their troop: each on the smallest ring around it where it has room.</summary>
sealed class Formation
{
    /// <summary>Degrees between the places that are tried on a ring, and the part of a figure's size by which rings must differ.</summary>
    const int AngleStep = 8;
    const float RingStep = 0.2f, Gap = 0.01f;

    readonly List<CombatUnitSizeData> unitSizeDatas = new(32);

    /// <summary>How far from the middle each place that is taken ends, in order: right behind it a ring is tried.</summary>
    readonly List<float> searchRadius = new(32);

    /// <summary>Up to here the rings are full for figures of a size.</summary>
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
        // it brings a new ring, and with it others behind that one
        foreach (var other in full.Keys) full[other] = MathF.Min(full[other], end + other + Gap);
    }

    /// <summary>Takes the next place for a figure; the middle where there is no other.</summary>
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

    /// <summary>The latest first: they stand where the next one looks.</summary>
    bool IsPosOverlapped(Vector3 place, float size)
    {
        for (var i = unitSizeDatas.Count - 1; i >= 0; i--)
            if (Vector2.Distance(unitSizeDatas[i].pos.XZ(), place.XZ()) < unitSizeDatas[i].sizeVal + size) return true;
        return false;
    }
}
