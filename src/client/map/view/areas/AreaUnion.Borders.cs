namespace Trelm.Map;

// Keeps the border loops of the territory up to date. A loop surrounds one piece of land: neighbouring villages that are either all
// connected to a base or all cut off. When a village joins or leaves, only the loops that it touches change. If other villages become
// connected or cut off by this, the loops around them are traced again.
public sealed partial class AreaUnion
{
    /// <summary>
    /// Result of <see cref="MergeBorder"/> and <see cref="PurgeBorder"/> when a village's border does not fit the existing loops. The loops
    /// then have to be traced again.
    /// </summary>
    const int Unfit = -1;

    /// <summary>Initial capacity of the list for a new loop.</summary>
    const int UsualLength = 512;

    /// <summary>
    /// The sections of a village's border along which the village touches the rest of its territory. <see cref="FindAdjacentBorder"/>
    /// stores the first and the last position of each section.
    /// </summary>
    static readonly List<int> m_cacheConnected = new(8);

    /// <summary>
    /// For each entry in <see cref="m_cacheConnected"/>, the index of the border loop that contains the same side (x), and the position of
    /// the side in this loop (y).
    /// </summary>
    static readonly List<Int2> m_cacheIntersection = new(4);

    /// <summary>The new loops that replace those in <see cref="m_cacheIntersection"/>.</summary>
    static readonly List<List<int>> m_cacheNewBorders = new(4);

    /// <summary>Sides at which a new loop may begin. Only used by <see cref="TraceBorders"/>.</summary>
    static readonly List<int> possibleSides = new(1024);

    /// <summary>Sides that already belong to a new loop. Only used by <see cref="TraceBorders"/>.</summary>
    static readonly HashSet<int> tracedSides = new(4096);

    public readonly List<BorderProxy> borderProxies = new(8);

    /// <summary>Returns true when a border of a territory runs between two neighbouring nodes.</summary>
    readonly Func<int, int, bool> isUnitedBorder = collectionInst.IsUnitedBorder;

    /// <summary>Returns true when the land that a closed border surrounds is connected to a base of the territory.</summary>
    public bool IsBorderReachable(List<int> border)
    {
        if (border.Count == 0) return false;
        var area = AreaAt(border[0]);
        return area is { isBaseReachable: true } && area.union == this;
    }

    /// <summary>Updates <see cref="BorderProxy.isBaseReachable"/> of all loops.</summary>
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
    /// <param name="inPackdata">The packed side.</param>
    /// <param name="bidx">Index of the only loop to search, or -1 to search all loops.</param>
    /// <param name="opposite">True to search for the side as it is seen from the neighbouring node.</param>
    public Int2 GetIntersect(int inPackdata, int bidx, bool opposite)
    {
        var side = opposite ? GetOppositePackedData(inPackdata) : inPackdata;
        var first = Math.Max(bidx, 0);
        var end = bidx < 0 ? borderProxies.Count : bidx + 1;
        for (var i = first; i < end; i++)
        {
            var position = borderProxies[i].border!.IndexOf(side);
            if (position >= 0) return new(i, position);
        }
        return new(-1, 0);
    }

    /// <summary>
    /// Copies the sides between two positions of a border to a new border, without the sides at these positions. When reversed, the sides
    /// are copied backwards and as they are seen from the neighbouring nodes.
    /// </summary>
    public void AddBorderRange(List<int> newBorder, List<int> border, int start, int end, bool reversed)
    {
        var count = border.Count;
        // The border is closed, so a range may continue at its beginning. The position is then greater than the count.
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
    /// <returns>Position of the first side that faces a village instead of a lake or a mountain, or 0 if there is none.</returns>
    public int FindAdjacentBorder(List<int> border, List<int> connected)
    {
        connected.Clear();
        var unobstructedPosition = -1;
        var isInSection = false;
        for (var i = 0; i < border.Count; i++)
        {
            var neighbour = AreaAt(GetOppositePackedData(border[i]));
            if (unobstructedPosition < 0 && neighbour is { area.isObstructed: false }) unobstructedPosition = i;
            var isSamePiece = neighbour is not null
                && neighbour.union == this
                && neighbour.isBaseReachable == AreaAt(border[i])!.isBaseReachable;
            if (isSamePiece && !isInSection) connected.Add(i);
            if (!isSamePiece && isInSection) connected.Add(i - 1);
            isInSection = isSamePiece;
        }
        if (isInSection) connected.Add(border.Count - 1);

        // The border is closed, so the last section may continue at the beginning of the list. In this case, the first section takes over
        // the start of the last one, whose two positions are removed. If there is only this one section, a single entry remains.
        var continuesAtBeginning = connected.Count > 0 && connected[0] == (connected[^1] + 1) % border.Count;
        if (continuesAtBeginning)
        {
            if (connected.Count > 2) connected[0] = connected[^2];
            var removedCount = Math.Min(2, connected.Count - 1);
            connected.RemoveRange(connected.Count - removedCount, removedCount);
        }
        return Math.Max(unobstructedPosition, 0);
    }

    /// <summary>
    /// Updates the border loops of the territory after a village has joined, by merging the village's border with the loops that it
    /// touches. Returns the number of new loops, or <see cref="Unfit"/>.
    /// </summary>
    /// <param name="border">The closed border of the village.</param>
    /// <param name="connected">List for the result of <see cref="FindAdjacentBorder"/>.</param>
    public int MergeBorder(List<int> border, List<int> connected)
    {
        var unobstructedPosition = FindAdjacentBorder(border, connected);

        // A village that touches nothing gets a loop of its own.
        if (connected.Count == 0)
        {
            var ownBorder = BorderListPool.Instance.GetList(border.Count);
            ownBorder.AddRange(border);
            AddLoop(ownBorder);
            return 1;
        }

        // A village that is completely surrounded fills a hole in the territory, so the loop around this hole is removed.
        if (connected.Count == 1)
        {
            var holeIndex = GetIntersect(border[unobstructedPosition], bidx: -1, opposite: true).X;
            if (holeIndex < 0) return Unfit;
            RemoveLoop(holeIndex);
            return 0;
        }

        // Otherwise the village touches the territory along one or more sections of its border. These sections lie inside of the territory
        // now, so they are removed from the loops, and the free parts of the village's border between them take their place. The list
        // "connected" contains both ends of each section; an end that was used is set to -1 there.
        if (!FindIntersections(border, connected, opposite: true)) return Unfit;
        m_cacheNewBorders.Clear();
        // The list holds the first and the last position of each section in turn, so the last positions have the odd indices. A free part
        // begins behind the last position of a section.
        for (var first = 1; first < connected.Count; first += 2)
        {
            var isUsed = connected[first] < 0;
            if (isUsed) continue;

            // Follow the village's border and the loops in turn, until this leads back to the first section.
            var newBorder = BorderListPool.Instance.GetList(UsualLength);
            var current = first;
            do
            {
                var next = (current + 1) % connected.Count;
                AddBorderRange(newBorder, border, connected[current], connected[next], reversed: false);
                connected[current] = -1;
                connected[next] = -1;
                current = FollowLoop(newBorder, next, step: -1);
            }
            while (current != first);
            m_cacheNewBorders.Add(newBorder);
        }
        ReplaceLoops();
        return m_cacheNewBorders.Count;
    }

    /// <summary>
    /// Updates the border loops of the territory after a village has left: cuts the border of this village out of the loops.
    /// Returns the number of new loops, or <see cref="Unfit"/>.
    /// </summary>
    /// <param name="border">The closed border of the village.</param>
    /// <param name="connected">List for the result of <see cref="FindAdjacentBorder"/>.</param>
    public int PurgeBorder(List<int> border, List<int> connected)
    {
        var unobstructedPosition = FindAdjacentBorder(border, connected);

        // A village that touches no other village of the territory has a closed border line (loop) of its own, which is removed with it.
        if (connected.Count == 0)
        {
            var ownIndex = GetIntersect(border[unobstructedPosition], bidx: -1, opposite: false).X;
            if (ownIndex < 0) return Unfit;
            RemoveLoop(ownIndex);
            return 0;
        }

        // A village that is completely surrounded leaves a hole in the territory, which gets a new loop.
        if (connected.Count == 1)
        {
            var holeBorder = BorderListPool.Instance.GetList(border.Count);
            AddBorderRange(holeBorder, border, border.Count, -1, reversed: true);
            AddLoop(holeBorder);
            return 1;
        }

        // Otherwise the village touches the rest of the territory along one or more sections. These sections become part of the border, and
        // are joined with the rest of the loops. The list "connected" contains both ends of each section. Ends that
        // were used are set to -1.

        // The ends of the sections lie inside of the old territory, where there is no loop. Move each end to the next side, which lies on a
        // loop.
        for (var i = 0; i < connected.Count; i += 2)
        {
            connected[i] = (connected[i] + border.Count - 1) % border.Count;
            connected[i + 1] = (connected[i + 1] + 1) % border.Count;
        }
        if (!FindIntersections(border, connected, opposite: false)) return Unfit;
        m_cacheNewBorders.Clear();
        // The list holds the first and the last position of each section in turn, so the last positions have the odd indices. Begin there,
        // because the sections are copied backwards.
        for (var first = connected.Count - 1; first > 0; first -= 2)
        {
            var isUsed = connected[first] < 0;
            if (isUsed) continue;

            // Follow the village's border backwards and the loops in turn, until this leads back to the first section.
            var newBorder = BorderListPool.Instance.GetList(UsualLength);
            var current = first;
            do
            {
                var previous = (current + connected.Count - 1) % connected.Count;
                AddBorderRange(newBorder, border, connected[current], connected[previous], reversed: true);
                connected[current] = -1;
                connected[previous] = -1;
                current = FollowLoop(newBorder, previous, step: 1);
            }
            while (current != first);
            m_cacheNewBorders.Add(newBorder);
        }
        ReplaceLoops();
        return m_cacheNewBorders.Count;
    }

    /// <summary>
    /// Updates the border loops after a village has joined. The village's border is merged with the existing loops if possible. Otherwise
    /// the loops are traced again, which is slower.
    /// </summary>
    /// <param name="cacheBorder">The outer border of the village.</param>
    /// <param name="hasChanged">
    /// True when other villages have become connected to a base or cut off. These villages have <see cref="AreaInstance.isMarked"/> set.
    /// </param>
    void MergeBorderFromArea(List<int> cacheBorder, AreaInstance area, bool hasChanged)
    {
        var canMerge = !hasChanged && HasAllSides(cacheBorder, area);
        if (canMerge && MergeBorder(cacheBorder, m_cacheConnected) != Unfit) return;
        area.isMarked = true;
        TraceBorders(area);
    }

    /// <summary>
    /// Updates the border loops after a village has left. The village's border is cut out of the existing loops if possible. Otherwise the
    /// loops are traced again, which is slower.
    /// </summary>
    /// <param name="cacheBorder">The outer border of the village.</param>
    /// <param name="hasChanged">
    /// True when other villages have become connected to a base or cut off. These villages have <see cref="AreaInstance.isMarked"/> set.
    /// </param>
    void PurgeBorderFromArea(List<int> cacheBorder, AreaInstance area, bool hasChanged)
    {
        var canPurge = !hasChanged && HasAllSides(cacheBorder, area);
        if (canPurge && PurgeBorder(cacheBorder, m_cacheConnected) != Unfit) return;
        area.isMarked = true;
        TraceBorders(area);
    }

    /// <summary>
    /// Returns true when a traced border has all sides of the village. This is not the case for a village that encloses other land, because
    /// it also has a border around that land.
    /// </summary>
    bool HasAllSides(List<int> border, AreaInstance area) => collection.GetAreaSides(area.area.idx).Length == border.Count;

    /// <summary>
    /// Removes the loops that touch a village with <see cref="AreaInstance.isMarked"/>, and traces the borders there again. These are the
    /// villages that have joined or left, or whose connection to a base has changed. The marks are removed afterwards.
    /// </summary>
    /// <param name="first">
    /// The village that has just joined or left. Its loop is created first, because <see cref="ExpandArea"/> animates the first new loop. A
    /// village that has left is no longer in <see cref="areas"/>, so its sides have to be added separately.
    /// </param>
    void TraceBorders(AreaInstance? first = null)
    {
        // Collect all sides at which a border may begin: those of the marked villages, and those of the removed loops.
        possibleSides.Clear();
        if (first is not null) AddSides(first);
        foreach (var area in areas)
            if (area.isMarked && area != first) AddSides(area);
        for (var i = 0; i < borderProxies.Count;)
        {
            var border = borderProxies[i].border!;
            if (TouchesMarkedArea(border))
            {
                possibleSides.AddRange(border);
                RemoveLoop(i);
            }
            else i++;
        }

        tracedSides.Clear();
        foreach (var side in possibleSides)
        {
            if (tracedSides.Contains(side) || AreaAt(side)?.union != this) continue;
            AreaHelper.UnpackData(side, out var node, out var dir);
            var isBorder = isUnitedBorder(node, collection.NeighbourOf(node, dir));
            if (!isBorder) continue;
            var newBorder = BorderListPool.Instance.GetList(UsualLength);
            collection.CollectNodeEdge(newBorder, node, dir, isUnitedBorder);
            tracedSides.UnionWith(newBorder);
            AddLoop(newBorder);
        }

        first?.isMarked = false;
        foreach (var area in areas) area.isMarked = false;

        void AddSides(AreaInstance area)
        {
            foreach (var side in collection.GetAreaSides(area.area.idx))
            {
                possibleSides.Add(side);
                possibleSides.Add(GetOppositePackedData(side));
            }
        }
    }

    /// <summary>Returns true when a marked village lies on either side of a border.</summary>
    bool TouchesMarkedArea(List<int> border)
    {
        foreach (var side in border)
            if (AreaAt(side) is { isMarked: true } || AreaAt(GetOppositePackedData(side)) is { isMarked: true }) return true;
        return false;
    }

    /// <summary>
    /// Finds the sections of a village's border on the existing border loops, and stores where both ends of each section lie. Returns false
    /// if an end is on no loop.
    /// </summary>
    /// <param name="connected">First and last position of each section in the village's border.</param>
    /// <param name="opposite">True if the loops hold the sides as they are seen from the neighbouring nodes. Both ends of a section then
    /// lie on the same loop.</param>
    bool FindIntersections(List<int> border, List<int> connected, bool opposite)
    {
        m_cacheIntersection.Clear();
        for (var i = 0; i < connected.Count; i += 2)
        {
            var start = GetIntersect(border[connected[i]], bidx: -1, opposite);
            if (start.X < 0) return false;
            var end = GetIntersect(border[connected[i + 1]], opposite ? start.X : -1, opposite);
            if (end.X < 0) return false;
            m_cacheIntersection.Add(start);
            m_cacheIntersection.Add(end);
        }
        return true;
    }

    /// <summary>
    /// Copies a part of an existing border loop to a new border. The part begins where the loop meets one end of a section, and ends where
    /// it meets the village's border again. Returns the index of the section end there. A section is a part of the village's border along
    /// which the village touches the rest of the territory.
    /// </summary>
    /// <param name="newBorder">Receives the sides of the loop.</param>
    /// <param name="startIndex">Index of the section end in <see cref="m_cacheIntersection"/>.</param>
    /// <param name="step">Order in which the section ends follow each other on the loop: 1 or -1.</param>
    int FollowLoop(List<int> newBorder, int startIndex, int step)
    {
        var (loop, startPosition) = m_cacheIntersection[startIndex];
        var count = m_cacheIntersection.Count;
        var endIndex = startIndex;
        do endIndex = (endIndex + count + step) % count;
        while (m_cacheIntersection[endIndex].X != loop);
        var endPosition = m_cacheIntersection[endIndex].Y;
        AddBorderRange(newBorder, borderProxies[loop].border!, startPosition, endPosition, reversed: false);
        return endIndex;
    }

    /// <summary>Removes the loops that touch the village, and adds the new loops that were made from them.</summary>
    void ReplaceLoops()
    {
        // Remove the loops from the last to the first, so that the other indices stay valid. A loop can be in the list several times.
        m_cacheIntersection.Sort(static (a, b) => b.X.CompareTo(a.X));
        for (var i = 0; i < m_cacheIntersection.Count; i++)
        {
            var loop = m_cacheIntersection[i].X;
            var isRemoved = i > 0 && loop == m_cacheIntersection[i - 1].X;
            if (!isRemoved) RemoveLoop(loop);
        }
        foreach (var border in m_cacheNewBorders) AddLoop(border);
    }

    /// <summary>Adds a border as a new loop of the territory.</summary>
    void AddLoop(List<int> border)
    {
        var loop = BorderProxyPool.Instance.Get();
        loop.border = border;
        loop.isBaseReachable = IsBorderReachable(border);
        borderProxies.Add(loop);
    }

    /// <summary>Removes a loop of the territory and releases it to its pool.</summary>
    void RemoveLoop(int index)
    {
        var loop = borderProxies[index];
        borderProxies.RemoveAt(index);
        ForgetLoop(loop);
        BorderProxyPool.Instance.Release(loop);
    }

    /// <summary>Returns the village to which a side belongs, or null.</summary>
    AreaInstance? AreaAt(int side)
    {
        AreaHelper.UnpackData(side, out var node, out _);
        return collectionInst.GetAreaFromNode(node);
    }
}
