namespace Trelm.Map;

// Determines which villages are connected to a base. The connection spreads along roads. It includes adjacent lakes and mountains, but does
// not spread any further from them.
public sealed partial class AreaUnion
{
    /// <summary>Villages whose roads <see cref="MarkMainbaseReachable"/> still has to follow.</summary>
    static readonly Stack<AreaInstance> m_cacheWay = new();

    /// <summary>Returns true when a village is connected to a base, either itself or through a neighbour in this territory.</summary>
    public bool IsNeighbourBaseReachable(AreaInstance areaInst)
    {
        if (areaInst.isBaseReachable) return true;
        var area = areaInst.area;
        // Land is only connected along roads, and the neighbours with a road come last in the list. A lake or a mountain has no roads, so
        // all of its neighbours count.
        var firstNeighbour = area.isObstructed ? 0 : area.neighboursForPathOffset;
        for (var i = firstNeighbour; i < area.neighbourCount; i++)
        {
            var neighbour = collectionInst.areaInsts[area.neighbours![i]];
            if (neighbour.isBaseReachable && neighbour.union == this) return true;
        }
        return false;
    }

    /// <summary>
    /// Marks a village, and all villages that its roads lead to, as connected to a base. Returns true if this changes any of them.
    /// </summary>
    public bool MarkMainbaseReachable(AreaInstance areaInst)
    {
        var changed = !areaInst.isBaseReachable;
        areaInst.isBaseReachable = true;
        m_cacheWay.Push(areaInst);
        while (m_cacheWay.TryPop(out var current))
            for (var i = 0; i < current.area.neighbourCount; i++)
            {
                var neighbour = collectionInst.areaInsts[current.area.neighbours![i]];
                if (neighbour.union != this || neighbour.isBaseReachable) continue;

                // A lake or a mountain counts as connected, too, but the connection does not spread any further from there.
                var hasRoad = i >= current.area.neighboursForPathOffset;
                if (!hasRoad && !neighbour.area.isObstructed) continue;
                neighbour.isBaseReachable = true;
                changed = true;
                if (hasRoad) m_cacheWay.Push(neighbour);
            }
        return changed;
    }

    /// <summary>Determines again which villages are connected to a base. Returns the number of villages that are cut off.</summary>
    public int ReCalculateMainbaseReachable()
    {
        foreach (var area in areas) area.isBaseReachable = false;
        foreach (var area in areas)
            if (area.isBase) MarkMainbaseReachable(area);
        return areas.Count(static area => !area.isBaseReachable);
    }

    /// <summary>
    /// Marks the villages that are connected to a base now. <see cref="MarkVillagesWithChangedConnection"/> compares a later state with
    /// this one.
    /// </summary>
    void MarkConnectedVillages()
    {
        foreach (var area in areas) area.isMarked = area.isBaseReachable;
    }

    /// <summary>
    /// Marks exactly those villages that have become connected to a base or cut off since <see cref="MarkConnectedVillages"/>. Returns true
    /// if there are any.
    /// </summary>
    bool MarkVillagesWithChangedConnection()
    {
        var hasAnyChanged = false;
        foreach (var area in areas)
        {
            var wasBaseReachable = area.isMarked;
            var hasChanged = wasBaseReachable != area.isBaseReachable;
            area.isMarked = hasChanged;
            hasAnyChanged |= hasChanged;
        }
        return hasAnyChanged;
    }
}
