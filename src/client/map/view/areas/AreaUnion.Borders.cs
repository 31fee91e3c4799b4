namespace Trelm.Map;

// Keeps the border loops of the territory up to date. A loop is the closed border of one piece of land: neighbouring villages that are
// either all connected to a base or all cut off. When a village joins or leaves, only the loops that it touches change. If other villages
// become connected or cut off by this, the loops around them are traced again.
//
// All loops and borders have their own land on the right. A section is a part of a village's border along which the village touches the
// rest of its piece of land. No border is drawn there.
public sealed partial class AreaUnion
{
    /// <summary>
    /// Result of <see cref="MergeBorder"/> and <see cref="PurgeBorder"/> when the loops do not contain the sides of the village that they
    /// should contain. Nothing has changed then, and the loops have to be traced again.
    /// </summary>
    const int Unfit = -1;

    /// <summary>Value for <see cref="GetIntersect"/> that searches all loops for a side.</summary>
    const int AnyLoop = -1;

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

    /// <summary>The new closed borders that replace the old ones in <see cref="m_cacheIntersection"/>.</summary>
    static readonly List<List<int>> m_cacheNewBorders = new(4);

    /// <summary>Sides of nodes at which a new closed border may begin. Only used by <see cref="TraceBorders"/>.</summary>
    static readonly List<int> possibleSides = new(1024);

    /// <summary>Sides of nodes that already belong to a new closed border. Only used by <see cref="TraceBorders"/>.</summary>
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

    /// <summary>Updates for each closed border of the territory whether its land is connected to a base.</summary>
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
    /// <param name="bidx">Index of the only loop to search, or <see cref="AnyLoop"/> to search all loops.</param>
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

    /// <summary>Copies a part of a closed border to a new border.</summary>
    /// <param name="start">Position of the side before the copied part.</param>
    /// <param name="end">Position of the side after the copied part.</param>
    /// <param name="reversed">
    /// True if the new border belongs to the land on the other side of the line. The sides are then copied in the opposite order, and as
    /// they are seen from there.
    /// </param>
    public void AddBorderRange(List<int> newBorder, List<int> border, int start, int end, bool reversed)
    {
        var count = border.Count;
        // The border is closed, so a range may continue at its beginning. The range from 18 to 2 of a border with 20 sides then becomes the
        // range from 18 to 22, and the remainder of the division by 20 gives the real position.
        if (!reversed)
        {
            if (start >= end) end += count;
            for (var i = start + 1; i < end; i++) newBorder.Add(border[i % count]);
            return;
        }
        if (end >= start) start += count;
        for (var i = start - 1; i > end; i--) newBorder.Add(GetOppositePackedData(border[i % count]));
    }

    /// <summary>
    /// Finds the sections of a village's border: the parts along which the village touches other land of the same player. Land that is
    /// connected to a base and land that is cut off have separate borders, so they do not count as touching each other.
    /// </summary>
    /// <param name="connected">
    /// Receives the first and the last position of each section: 3, 5, 8, 12 stands for the sections 3-5 and 8-12. A single entry means
    /// that the whole border is one section.
    /// </param>
    /// <returns>
    /// Position of a side by which the callers can find the loop if the whole border lies on a single one. This is the first side that
    /// faces another village, or 0 if there is none.
    /// </returns>
    public int FindAdjacentBorder(List<int> border, List<int> connected)
    {
        connected.Clear();
        var unobstructedPosition = -1;
        var isInSection = false;
        for (var i = 0; i < border.Count; i++)
        {
            var neighbour = AreaAt(GetOppositePackedData(border[i]));
            if (unobstructedPosition < 0 && neighbour is { area.isObstructed: false }) unobstructedPosition = i;
            var touchesSameLand = neighbour is not null
                && neighbour.union == this
                && neighbour.isBaseReachable == AreaAt(border[i])!.isBaseReachable;
            if (touchesSameLand && !isInSection) connected.Add(i);
            if (!touchesSameLand && isInSection) connected.Add(i - 1);
            isInSection = touchesSameLand;
        }
        if (isInSection) connected.Add(border.Count - 1);

        // The border is closed, so the last section may continue at the beginning of the list.
        var continuesAtBeginning = connected.Count > 0 && connected[0] == (connected[^1] + 1) % border.Count;
        if (continuesAtBeginning)
        {
            var isWholeBorder = connected.Count == 2;
            if (isWholeBorder) connected.RemoveAt(1);
            else
            {
                // Join the last section with the first one: on a border with 20 sides, 0-3, 8-10 and 17-19 become 17-3 and 8-10.
                connected[0] = connected[^2];
                connected.RemoveRange(connected.Count - 2, 2);
            }
        }
        return Math.Max(unobstructedPosition, 0);
    }

    /// <summary>
    /// Updates the loops, which are the closed border lines of the territory, after a village has joined. The village's border is merged
    /// with the loops that it touches. Returns the number of new loops, or <see cref="Unfit"/> if this was not possible and nothing has
    /// changed.
    /// </summary>
    /// <param name="border">The closed border of the village.</param>
    /// <param name="connected">List for the result of <see cref="FindAdjacentBorder"/>.</param>
    public int MergeBorder(List<int> border, List<int> connected)
    {
        // A section is a part of the border along which the village touches the territory. The list receives the first and the last
        // position of each section, or a single entry if the whole border is one section.
        var sidePosition = FindAdjacentBorder(border, connected);

        // A village that touches nothing gets a loop of its own.
        if (connected.Count == 0)
        {
            var ownBorder = BorderListPool.Instance.GetList(border.Count);
            ownBorder.AddRange(border);
            AddLoop(ownBorder);
            return 1;
        }

        // If the whole border is one section, the territory surrounds the village. The village then fills a hole in the territory, so
        // remove the loop around this hole. All sides of the village lie on this loop, so any of them can be used to find it.
        var isSurrounded = connected.Count == 1;
        if (isSurrounded)
        {
            var holeIndex = GetIntersect(border[sidePosition], bidx: AnyLoop, opposite: true).X;
            if (holeIndex < 0) return Unfit;
            RemoveLoop(holeIndex);
            return 0;
        }

        // Otherwise the village touches the territory along some sections of its border, and the sides between them are free. The sections
        // lie inside of the territory now, so the loops have to run along the free sides instead.
        if (!FindIntersections(border, connected, hasJoined: true)) return Unfit;
        m_cacheNewBorders.Clear();

        // Starts and ends of sections alternate in the list, so the ends have the odd indices. Positions that were used are set to -1.
        for (var firstEnd = 1; firstEnd < connected.Count; firstEnd += 2)
        {
            var isUsed = connected[firstEnd] < 0;
            if (isUsed) continue;

            // Trace a new border of the territory in two alternating steps: along the free sides of the village up to the next section,
            // then along the territory's old border until it meets the village again. The new border is complete when it is back at its
            // start.
            var newBorder = BorderListPool.Instance.GetList(UsualLength);
            var end = firstEnd;
            do
            {
                var nextStart = (end + 1) % connected.Count;
                AddBorderRange(newBorder, border, connected[end], connected[nextStart], reversed: false);
                connected[end] = -1;
                connected[nextStart] = -1;

                // A section is a part of the border that the village and the territory share. Both have their own land on the right, so
                // their borders run in opposite directions there. The territory's old border therefore reaches the sections in the reverse
                // order of the list.
                end = FollowLoop(newBorder, nextStart, listStep: -1);
            }
            while (end != firstEnd);
            m_cacheNewBorders.Add(newBorder);
        }
        ReplaceLoops();
        return m_cacheNewBorders.Count;
    }

    /// <summary>
    /// Cuts the border of a village that has left out of the loops, which are the closed border lines of the territory. Returns the number
    /// of new loops, or <see cref="Unfit"/> if the border could not be cut out and the loops have not changed.
    /// </summary>
    /// <param name="border">The closed border of the village.</param>
    /// <param name="connected">List for the result of <see cref="FindAdjacentBorder"/>.</param>
    public int PurgeBorder(List<int> border, List<int> connected)
    {
        // A section is a part of the border along which the village touches the territory. The list receives the first and the last
        // position of each section, or a single entry if the whole border is one section.
        var sidePosition = FindAdjacentBorder(border, connected);

        // A village that touches no other village of the territory has a loop of its own, which is removed with it. All sides of the
        // village lie on this loop, so any of them can be used to find it.
        if (connected.Count == 0)
        {
            var ownIndex = GetIntersect(border[sidePosition], bidx: AnyLoop, opposite: false).X;
            if (ownIndex < 0) return Unfit;
            RemoveLoop(ownIndex);
            return 0;
        }

        // If the whole border is one section, the territory surrounds the village. The village then leaves a hole, which gets a new loop.
        var isSurrounded = connected.Count == 1;
        if (isSurrounded)
        {
            var holeBorder = BorderListPool.Instance.GetList(border.Count);
            // The sides at both ends of a range are left out, so use ends outside of the list to copy all sides.
            AddBorderRange(holeBorder, border, start: border.Count, end: -1, reversed: true);
            AddLoop(holeBorder);
            return 1;
        }

        // Otherwise the village touches the remaining territory along some sections of its border. To find the loops there, use the sides
        // directly before and after each section: the section 3-7 becomes 2-8. The section itself was inside of the territory, so it is not
        // part of any loop.
        for (var i = 0; i < connected.Count; i += 2)
        {
            connected[i] = (connected[i] + border.Count - 1) % border.Count;
            connected[i + 1] = (connected[i + 1] + 1) % border.Count;
        }
        if (!FindIntersections(border, connected, hasJoined: false)) return Unfit;
        m_cacheNewBorders.Clear();

        // Starts and ends of sections alternate in the list, so the ends have the odd indices. Positions that were used are set to -1.
        for (var firstEnd = connected.Count - 1; firstEnd > 0; firstEnd -= 2)
        {
            var isUsed = connected[firstEnd] < 0;
            if (isUsed) continue;

            // Trace a new border of the territory in two alternating steps: along a section of the village's border, then along the
            // territory's old border until it reaches the next section. The new border is complete when it is back at its start.
            var newBorder = BorderListPool.Instance.GetList(UsualLength);
            var end = firstEnd;
            do
            {
                var start = (end + connected.Count - 1) % connected.Count;
                // The territory and the village lie on different sides of the section, so the new border runs along it in the opposite
                // direction.
                AddBorderRange(newBorder, border, connected[end], connected[start], reversed: true);
                connected[end] = -1;
                connected[start] = -1;

                // The village was part of the territory, so the territory's old border runs in the same direction as that of the village.
                // It reaches the sections in the order of the list.
                end = FollowLoop(newBorder, start, listStep: 1);
            }
            while (end != firstEnd);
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
    /// Traces the borders around all marked villages again. <see cref="AreaInstance.isMarked"/> marks villages that have joined or left, or
    /// whose connection to a base has changed. The marks are removed afterwards.
    /// </summary>
    /// <param name="first">
    /// The village that has just joined or left. Its loop is created first, because <see cref="ExpandArea"/> animates the first new loop. A
    /// village that has left is no longer in <see cref="areas"/>, so its sides have to be added separately.
    /// </param>
    void TraceBorders(AreaInstance? first = null)
    {
        // Remove the loops that touch a marked village. Collect all sides at which a new border may begin: those of the marked villages,
        // and those of the removed loops.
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

        // Trace a new loop from each side at which a border runs, unless a new loop already contains the side.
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

        // Each side is also added as it is seen from the neighbouring node, because the border of the land there has changed, too.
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
    /// Finds both ends of each section in the border loops, and stores the results in <see cref="m_cacheIntersection"/>. A section is a
    /// part of the village's border along which the village touches the rest of its territory. Returns false if an end is on no loop.
    /// </summary>
    /// <param name="border">The border of a village.</param>
    /// <param name="connected">
    /// Two positions in the border for each section. If the village has joined, they are those of the first and the last side of the
    /// section. If the village has left, they are those of the sides directly before and after the section.
    /// </param>
    /// <param name="hasJoined">
    /// True for a village that has just joined, and false for one that has just left. The loops do not contain the nodes of a village that
    /// has just joined, so this searches for its sides as they are seen from the neighbouring nodes.
    /// </param>
    bool FindIntersections(List<int> border, List<int> connected, bool hasJoined)
    {
        m_cacheIntersection.Clear();
        for (var i = 0; i < connected.Count; i += 2)
        {
            // Each section has two limits, which are positions of sides in the border.
            var firstSide = border[connected[i]];
            var secondSide = border[connected[i + 1]];

            // Find the loop that contains the first side. X is the index of this loop, or -1 if there is none.
            var start = GetIntersect(firstSide, bidx: AnyLoop, opposite: hasJoined);
            if (start.X < 0) return false;

            // If the village has just joined the territory, both sides lie on the same loop: the old border that it touches here. If the
            // village has left, the two sides lie before and after the section, and can belong to different loops.
            var loopAtEnd = hasJoined ? start.X : AnyLoop;
            var end = GetIntersect(secondSide, bidx: loopAtEnd, opposite: hasJoined);
            if (end.X < 0) return false;
            m_cacheIntersection.Add(start);
            m_cacheIntersection.Add(end);
        }
        return true;
    }

    /// <summary>
    /// Follows an old border of the territory to its next intersection, which is a place where it meets the border of the village. Adds the
    /// sides on the way to a new border of the territory, and returns the index of the intersection that was reached.
    /// </summary>
    /// <param name="startIndex">Index in <see cref="m_cacheIntersection"/> of the intersection at which to begin.</param>
    /// <param name="listStep">1 if the old border reaches the intersections in the order of the list, or -1 for the reverse order.</param>
    int FollowLoop(List<int> newBorder, int startIndex, int listStep)
    {
        var (loop, startPosition) = m_cacheIntersection[startIndex];
        var count = m_cacheIntersection.Count;
        // X is the index of an old border. Find the next intersection on the same border.
        var endIndex = startIndex;
        do endIndex = (endIndex + count + listStep) % count;
        while (m_cacheIntersection[endIndex].X != loop);
        var endPosition = m_cacheIntersection[endIndex].Y;

        // Keep the order of the sides in the old border (reversed: false), in whichever order the intersections are followed.
        AddBorderRange(newBorder, borderProxies[loop].border!, startPosition, endPosition, reversed: false);
        return endIndex;
    }

    /// <summary>Removes the loops that touch the village, and adds the new loops that were made from them.</summary>
    void ReplaceLoops()
    {
        // X is the index of a loop. Remove the loops from the last to the first, so that the other indices stay valid. The list can contain
        // the same loop several times.
        m_cacheIntersection.Sort(static (a, b) => b.X.CompareTo(a.X));
        for (var i = 0; i < m_cacheIntersection.Count; i++)
        {
            var loop = m_cacheIntersection[i].X;
            var isAlreadyRemoved = i > 0 && loop == m_cacheIntersection[i - 1].X;
            if (!isAlreadyRemoved) RemoveLoop(loop);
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

    /// <summary>Returns the village that contains the node of a packed side, or null if there is none.</summary>
    AreaInstance? AreaAt(int side)
    {
        AreaHelper.UnpackData(side, out var node, out _);
        return collectionInst.GetAreaFromNode(node);
    }
}
