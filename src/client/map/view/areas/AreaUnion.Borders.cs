namespace Trelm.Map;

// The loops that bound the land. Each belongs to one piece of it: villages side by side that are joined to a base, or side by side that are not.
// A village that joins or leaves changes only the loops that it touches. Where that joins or cuts off others, the loops around them are walked anew.
public sealed partial class AreaUnion
{
    /// <summary>What the loops say doesn't fit the village: they have to be walked.</summary>
    const int Unfit = -1;
    const int UsualLength = 512;

    static readonly List<int> m_cacheConnected = new(8), starts = new(1024);
    static readonly List<Int2> m_cacheIntersection = new(4);
    static readonly List<List<int>> m_cacheNewBorders = new(4);
    static readonly HashSet<int> walked = new(4096);

    public readonly List<BorderProxy> borderProxies = new(8);

    readonly Func<int, int, bool> isUnitedBorder = collectionInst.IsUnitedBorder;

    /// <summary>Whether the land inside is joined to a base.</summary>
    public bool IsBorderReachable(List<int> border) => border.Count > 0 && AreaAt(border[0]) is { isBaseReachable: true } area && area.union == this;

    public void UpdateBorderReachable()
    {
        foreach (var loop in borderProxies) loop.isBaseReachable = IsBorderReachable(loop.border!);
    }

    /// <summary>The same side, seen from the node behind it.</summary>
    public int GetOppositePackedData(int inPackdata)
    {
        AreaHelper.UnpackData(inPackdata, out var node, out var dir);
        return AreaHelper.PackData(collection.NeighbourOf(node, dir), Hexagon.GetOppDirection(dir));
    }

    /// <summary>The loop that has a side, and its place there; (-1, 0) where none has it.</summary>
    /// <param name="bidx">The only loop to look at, or -1.</param>
    public Int2 GetIntersect(int inPackdata, int bidx, bool opposite)
    {
        if (opposite) inPackdata = GetOppositePackedData(inPackdata);
        for (var i = Math.Max(bidx, 0); i < (bidx < 0 ? borderProxies.Count : bidx + 1); i++)
            if (borderProxies[i].border!.IndexOf(inPackdata) is >= 0 and var place) return new(i, place);
        return new(-1, 0);
    }

    /// <summary>Adds the sides between two places of a loop, without those themselves; backwards they are seen from behind.</summary>
    public void AddBorderRange(List<int> newBorder, List<int> border, int start, int end, bool reversed)
    {
        var count = border.Count;
        if (!reversed)
        {
            if (start >= end) end += count;
            for (var i = start + 1; i < end; i++) newBorder.Add(border[i % count]);
            return;
        }
        if (end >= start) start += count;
        for (var i = start - 1; i > end; i--) newBorder.Add(GetOppositePackedData(border[i % count]));
    }

    /// <summary>Finds the stretches of an outline behind which the same piece of land goes on: the first and last place of each.</summary>
    /// <param name="connected">Gets one entry only where that is all of the outline.</param>
    /// <returns>A place behind which there is no lake or mountain.</returns>
    public int FindAdjacentBorder(List<int> border, List<int> connected)
    {
        connected.Clear();
        var (open, isInside) = (-1, false);
        for (var i = 0; i < border.Count; i++)
        {
            var behind = AreaAt(GetOppositePackedData(border[i]));
            if (open < 0 && behind is { area.isObstructed: false }) open = i;
            var isAdjacent = behind is not null && behind.union == this && behind.isBaseReachable == AreaAt(border[i])!.isBaseReachable;
            if (isAdjacent && !isInside) connected.Add(i);
            if (!isAdjacent && isInside) connected.Add(i - 1);
            isInside = isAdjacent;
        }
        if (isInside) connected.Add(border.Count - 1);
        // the last stretch may go on at the beginning
        if (connected.Count > 0 && connected[0] == (connected[^1] + 1) % border.Count)
        {
            if (connected.Count > 2) connected[0] = connected[^2];
            connected.RemoveRange(connected.Count - Math.Min(2, connected.Count - 1), Math.Min(2, connected.Count - 1));
        }
        return Math.Max(open, 0);
    }

    /// <summary>Joins the outline of new land to the loops that it touches; gives the number of new loops.</summary>
    public int MergeBorder(List<int> border, List<int> connected)
    {
        var free = FindAdjacentBorder(border, connected);
        if (connected.Count == 0)
        {
            var own = BorderListPool.Instance.GetList(border.Count);
            own.AddRange(border);
            AddLoop(own);
            return 1;
        }
        if (connected.Count == 1)
        {
            var hole = GetIntersect(border[free], -1, opposite: true).X;
            if (hole < 0) return Unfit;
            RemoveLoop(hole);
            return 0;
        }
        if (!FindIntersections(border, connected, opposite: true)) return Unfit;
        m_cacheNewBorders.Clear();
        for (var first = 1; first < connected.Count; first += 2)
        {
            if (connected[first] < 0) continue;
            var (loop, at) = (BorderListPool.Instance.GetList(UsualLength), first);
            do
            {
                var next = (at + 1) % connected.Count;
                AddBorderRange(loop, border, connected[at], connected[next], reversed: false);
                connected[at] = connected[next] = -1;
                at = FollowLoop(loop, next, -1);
            }
            while (at != first);
            m_cacheNewBorders.Add(loop);
        }
        ReplaceLoops();
        return m_cacheNewBorders.Count;
    }

    /// <summary>Cuts the outline of lost land out of the loops; gives the number of new ones.</summary>
    public int PurgeBorder(List<int> border, List<int> connected)
    {
        var free = FindAdjacentBorder(border, connected);
        if (connected.Count == 0)
        {
            var own = GetIntersect(border[free], -1, opposite: false).X;
            if (own < 0) return Unfit;
            RemoveLoop(own);
            return 0;
        }
        if (connected.Count == 1)
        {
            var hole = BorderListPool.Instance.GetList(border.Count);
            AddBorderRange(hole, border, border.Count, -1, reversed: true);
            AddLoop(hole);
            return 1;
        }
        // from the stretches to the free sides beside them, which lie on loops
        for (var i = 0; i < connected.Count; i += 2)
            (connected[i], connected[i + 1]) = ((connected[i] + border.Count - 1) % border.Count, (connected[i + 1] + 1) % border.Count);
        if (!FindIntersections(border, connected, opposite: false)) return Unfit;
        m_cacheNewBorders.Clear();
        for (var first = connected.Count - 1; first > 0; first -= 2)
        {
            if (connected[first] < 0) continue;
            var (loop, at) = (BorderListPool.Instance.GetList(UsualLength), first);
            do
            {
                var before = (at + connected.Count - 1) % connected.Count;
                AddBorderRange(loop, border, connected[at], connected[before], reversed: true);
                connected[at] = connected[before] = -1;
                at = FollowLoop(loop, before, 1);
            }
            while (at != first);
            m_cacheNewBorders.Add(loop);
        }
        ReplaceLoops();
        return m_cacheNewBorders.Count;
    }

    /// <param name="hasChanged">Others are joined to a base now; they bear the mark.</param>
    void MergeBorderFromArea(List<int> cacheBorder, AreaInstance area, bool hasChanged)
    {
        if (!hasChanged && IsWhole(cacheBorder, area) && MergeBorder(cacheBorder, m_cacheConnected) != Unfit) return;
        area.isMarked = true;
        WalkBorders(area);
    }

    /// <inheritdoc cref="MergeBorderFromArea"/>
    void PurgeBorderFromArea(List<int> cacheBorder, AreaInstance area, bool hasChanged)
    {
        if (!hasChanged && IsWhole(cacheBorder, area) && PurgeBorder(cacheBorder, m_cacheConnected) != Unfit) return;
        area.isMarked = true;
        WalkBorders(area);
    }

    /// <summary>A village that encloses something has more borders than the traced one.</summary>
    bool IsWhole(List<int> border, AreaInstance area) => collection.GetAreaSides(area.area.idx).Length == border.Count;

    /// <summary>Takes out the loops beside the villages that bear the mark, and walks around all pieces of land there.</summary>
    /// <param name="first">Its own loop comes first. It need not belong to the territory any more.</param>
    void WalkBorders(AreaInstance? first = null)
    {
        starts.Clear();
        if (first is not null) AddSides(first);
        foreach (var area in areas)
            if (area.isMarked && area != first) AddSides(area);
        for (var i = 0; i < borderProxies.Count;)
        {
            var border = borderProxies[i].border!;
            if (!border.Exists(side => AreaAt(side) is { isMarked: true } || AreaAt(GetOppositePackedData(side)) is { isMarked: true }))
            {
                i++;
                continue;
            }
            starts.AddRange(border);
            RemoveLoop(i);
        }
        walked.Clear();
        foreach (var side in starts)
        {
            AreaHelper.UnpackData(side, out var node, out var dir);
            if (walked.Contains(side) || AreaAt(side)?.union != this || !isUnitedBorder(node, collection.NeighbourOf(node, dir))) continue;
            var loop = BorderListPool.Instance.GetList(UsualLength);
            collection.CollectNodeEdge(loop, node, dir, isUnitedBorder);
            walked.UnionWith(loop);
            AddLoop(loop);
        }
        first?.isMarked = false;
        foreach (var area in areas) area.isMarked = false;

        void AddSides(AreaInstance from)
        {
            foreach (var side in collection.GetAreaSides(from.area.idx))
            {
                starts.Add(side);
                starts.Add(GetOppositePackedData(side));
            }
        }
    }

    /// <summary>Finds on the loops the two ends of each stretch.</summary>
    /// <param name="opposite">Both lie behind the same loop.</param>
    bool FindIntersections(List<int> border, List<int> connected, bool opposite)
    {
        m_cacheIntersection.Clear();
        for (var i = 0; i < connected.Count; i += 2)
        {
            var from = GetIntersect(border[connected[i]], -1, opposite);
            if (from.X < 0) return false;
            var to = GetIntersect(border[connected[i + 1]], opposite ? from.X : -1, opposite);
            if (to.X < 0) return false;
            m_cacheIntersection.Add(from);
            m_cacheIntersection.Add(to);
        }
        return true;
    }

    /// <summary>Goes along the loop at one end of a stretch to where it meets the outline again, and gives that end.</summary>
    int FollowLoop(List<int> newBorder, int from, int step)
    {
        var (loop, start) = m_cacheIntersection[from];
        var count = m_cacheIntersection.Count;
        var at = from;
        do at = (at + count + step) % count;
        while (m_cacheIntersection[at].X != loop);
        AddBorderRange(newBorder, borderProxies[loop].border!, start, m_cacheIntersection[at].Y, reversed: false);
        return at;
    }

    /// <summary>Puts the new loops in the place of those that they were made of.</summary>
    void ReplaceLoops()
    {
        m_cacheIntersection.Sort(static (a, b) => b.X.CompareTo(a.X));
        for (var i = 0; i < m_cacheIntersection.Count; i++)
            if (i == 0 || m_cacheIntersection[i].X != m_cacheIntersection[i - 1].X) RemoveLoop(m_cacheIntersection[i].X);
        foreach (var border in m_cacheNewBorders) AddLoop(border);
    }

    void AddLoop(List<int> border)
    {
        var loop = BorderProxyPool.Instance.Get();
        loop.border = border;
        loop.isBaseReachable = IsBorderReachable(border);
        borderProxies.Add(loop);
    }

    void RemoveLoop(int index)
    {
        var loop = borderProxies[index];
        borderProxies.RemoveAt(index);
        ForgetLoop(loop);
        BorderProxyPool.Instance.Release(loop);
    }

    AreaInstance? AreaAt(int side)
    {
        AreaHelper.UnpackData(side, out var node, out _);
        return collectionInst.GetAreaFromNode(node);
    }
}
