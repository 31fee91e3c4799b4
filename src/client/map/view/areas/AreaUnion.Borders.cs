namespace Trelm.Map;

// Keeps the border loops of the territory up to date. A loop surrounds one piece of land: neighbouring villages that are either all
// connected to a base or all cut off. When a village joins or leaves, only the loops that it touches change. If other villages become
// connected or cut off by this, the loops around them are traced again.
public sealed partial class AreaUnion
{
    /// <summary>Result for a village whose border does not fit the existing loops, so that they have to be traced again.</summary>
    const int Unfit = -1;
    const int UsualLength = 512;

    static readonly List<int> m_cacheConnected = new(8), starts = new(1024);
    static readonly List<Int2> m_cacheIntersection = new(4);
    static readonly List<List<int>> m_cacheNewBorders = new(4);
    static readonly HashSet<int> walked = new(4096);

    public readonly List<BorderProxy> borderProxies = new(8);

    readonly Func<int, int, bool> isUnitedBorder = collectionInst.IsUnitedBorder;

    /// <summary>Returns true when the land of a loop is connected to a base.</summary>
    public bool IsBorderReachable(List<int> border) => border.Count > 0 && AreaAt(border[0]) is { isBaseReachable: true } area && area.union == this;

    public void UpdateBorderReachable()
    {
        foreach (var loop in borderProxies) loop.isBaseReachable = IsBorderReachable(loop.border!);
    }

    /// <summary>Returns the same side as it is seen from the neighbouring node.</summary>
    public int GetOppositePackedData(int inPackdata)
    {
        AreaHelper.UnpackData(inPackdata, out var node, out var dir);
        return AreaHelper.PackData(collection.NeighbourOf(node, dir), Hexagon.GetOppDirection(dir));
    }

    /// <summary>
    /// Finds a side in the loops. Returns the index of the loop and the position in it, or (-1, 0) if no loop has the side.
    /// </summary>
    /// <param name="bidx">Index of the only loop to search, or -1 to search all loops.</param>
    public Int2 GetIntersect(int inPackdata, int bidx, bool opposite)
    {
        if (opposite) inPackdata = GetOppositePackedData(inPackdata);
        for (var i = Math.Max(bidx, 0); i < (bidx < 0 ? borderProxies.Count : bidx + 1); i++)
            if (borderProxies[i].border!.IndexOf(inPackdata) is >= 0 and var place) return new(i, place);
        return new(-1, 0);
    }

    /// <summary>
    /// Copies the sides between two positions of a border, without the sides at these positions. When reversed, the sides are copied
    /// backwards and as they are seen from the neighbouring nodes.
    /// </summary>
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

    /// <summary>Finds the sections of a village's border where it touches land that belongs to the same piece of the territory.</summary>
    /// <param name="connected">Receives the first and the last position of each section, or a single entry if the whole border is one
    /// section.</param>
    /// <returns>Position of a side that does not face a lake or a mountain.</returns>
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
        // The last section may continue at the beginning of the border. Join the two.
        if (connected.Count > 0 && connected[0] == (connected[^1] + 1) % border.Count)
        {
            if (connected.Count > 2) connected[0] = connected[^2];
            connected.RemoveRange(connected.Count - Math.Min(2, connected.Count - 1), Math.Min(2, connected.Count - 1));
        }
        return Math.Max(open, 0);
    }

    /// <summary>
    /// Merges the border of a village that joins with the loops that it touches. Returns the number of new loops, or <see cref="Unfit"/>.
    /// </summary>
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

    /// <summary>
    /// Removes the border of a village that leaves from the loops that it touches. Returns the number of new loops, or <see cref="Unfit"/>.
    /// </summary>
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
        // The ends of the sections lie inside of the territory, where there is no loop. Move them to the next free sides, which lie on
        // loops.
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

    /// <param name="hasChanged">True when other villages have become connected to a base or cut off. These villages are marked.</param>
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

    /// <summary>
    /// Returns true when a traced border has all sides of the village. A village that encloses other land has more borders than this one.
    /// </summary>
    bool IsWhole(List<int> border, AreaInstance area) => collection.GetAreaSides(area.area.idx).Length == border.Count;

    /// <summary>Removes the loops next to all marked villages, and traces the borders of the land there again.</summary>
    /// <param name="first">The village whose loop is created first. It may have left the territory already.</param>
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

    /// <summary>Finds both ends of each section on the loops. Returns false if one of them is missing there.</summary>
    /// <param name="opposite">True if the loops hold the sides as they are seen from the neighbouring nodes. Both ends of a section then
    /// lie on the same loop.</param>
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

    /// <summary>
    /// Copies a loop, starting at one end of a section, up to the next position where the loop meets the village's border. Returns the
    /// index of the section's end at this position.
    /// </summary>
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

    /// <summary>Removes the loops that touch the village, and adds the new loops that were made from them.</summary>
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
