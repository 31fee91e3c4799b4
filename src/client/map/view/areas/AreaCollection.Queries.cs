namespace Trelm.Map;

// Queries about villages, their borders and their roads.
//
// The collection covers a rectangle of the map. Most methods number the nodes of this rectangle row by row, and take this index. Where a
// comment says "node of the map", the node is given by its column and row on the whole map.
public sealed partial class AreaCollection
{
    const int NorthEast = (int)Direction.NorthEast;

    /// <summary>
    /// Buffers for all code that deals with borders and villages. They avoid allocations. Only one caller can use a buffer at a time.
    /// </summary>
    public static readonly List<int> cacheBorders = new(1024), cacheNodes = new(1024);

    /// <inheritdoc cref="cacheBorders"/>
    public static readonly List<Vector2> cacheBorderPosition = new(1024), cacheBorderSplines = new(1024);

    /// <inheritdoc cref="cacheBorders"/>
    public static readonly PropertyBlock materialPB = new(), generateGradientPB = new(), drawAnimUnionPB = new();

    /// <summary>Delegate for <see cref="IsBorder"/>, which is created only once.</summary>
    readonly Func<int, int, bool> villageBorderCheck;

    /// <summary>Calculates the sides of each village for <see cref="GetAreaSides"/>, packed by <see cref="AreaHelper.PackData"/>.</summary>
    Task<int[][]>? areaSides;

    /// <summary>First node of the collection, in coordinates of the map.</summary>
    public Int2 min => pivot;

    /// <summary>Last node of the collection, in coordinates of the map.</summary>
    public Int2 max => pivot + size - Int2.One;

    /// <summary>
    /// The node of the map in the middle of the collection. Setting it moves the collection. Odd rows are shifted by half a node, so the
    /// first row of the collection is always put on an even row of the map.
    /// </summary>
    public Int2 center
    {
        // This is the last column and the last row before the exact middle.
        get => new(pivot.X + size.X / 2 - 1, pivot.Y + size.Y / 2 - 1);
        set
        {
            var row = value.Y - size.Y / 2 + 1;
            pivot = new(value.X - size.X / 2 + 1, row - (row & 1));
        }
    }

    /// <summary>Returns the column and row of a node.</summary>
    public Int2 GetLocalCoord(int localIdx) => new(localIdx % size.X, localIdx / size.X);

    /// <summary>Returns the index of the node at a column and row, or -1 if this is outside of the collection.</summary>
    public int GetLocalIndex(int localX, int localY) =>
        (uint)localX < (uint)size.X && (uint)localY < (uint)size.Y ? localX + localY * size.X : -1;

    public Area? GetAreaFromIdx(int areaIdx) => (uint)areaIdx < (uint)areas.Count ? areas[areaIdx] : null;
    public Area? GetAreaFromNode(int nodeIdx) => GetAreaFromIdx(AreaOf(nodeIdx));

    /// <summary>Returns the index of the village that contains a node of the map, or -1 if there is none.</summary>
    public int GetAreaID(int x, int y) => AreaOf(GetLocalIndex(x - pivot.X, y - pivot.Y));

    /// <summary>
    /// Returns true when a border runs between two neighbouring nodes: they belong to different villages, or the neighbour lies outside of
    /// the collection.
    /// </summary>
    public bool IsBorder(int currIdx, int neighbourIdx) =>
        areaIds is null || (uint)neighbourIdx >= (uint)areaIds.Length || areaIds[currIdx] != areaIds[neighbourIdx];

    /// <summary>Returns the column and row of the cell that contains a node.</summary>
    public Int2 GetCellCoord(int x, int y) => new(x / cellSize.X, y / cellSize.Y);

    /// <summary>Returns the index of the cell at a column and row, or -1 if this is outside of the collection.</summary>
    public int CellCoordToIndex(int x, int y) =>
        (uint)x < (uint)cellPerCollection.X && (uint)y < (uint)cellPerCollection.Y ? x + y * cellPerCollection.X : -1;

    public Int2 CellCoordFromIndex(int cIdx) => new(cIdx % cellPerCollection.X, cIdx / cellPerCollection.X);

    /// <summary>Returns the villages whose centre lies in a cell, or null if there are none.</summary>
    public List<ushort>? GetCell(int idx) => (uint)idx < (uint)areaCells.Length ? areaCells[idx] : null;

    public void AddAreaPath(int areaFrom, int areaTo, AreaPath path) => areaPaths.Add(AreaHelper.ComposePathKey(areaFrom, areaTo), path);

    /// <summary>
    /// Returns the road between two villages, which can be given in either order. Maps store each road with the higher village index first.
    /// </summary>
    public AreaPath? GetAreaPath(int areaFrom, int areaTo)
    {
        var key = AreaHelper.ComposePathKey(Math.Max(areaFrom, areaTo), Math.Min(areaFrom, areaTo));
        return areaPaths.TryGetValue(key, out var path) ? path : null;
    }

    /// <summary>
    /// Traces the outer border of a village clockwise. The list receives its sides, packed by <see cref="AreaHelper.PackData"/>.
    /// </summary>
    public void GetAreaBorder(int areaIdx, List<int> borders)
    {
        borders.Clear();
        if (GetAreaFromIdx(areaIdx) is not { } area) return;

        // Start at the centre of the village. If a border runs along the central node, trace it.
        var node = GetLocalIndex(area.centerX, area.centerY);
        for (var dir = 0; dir < Hexagon.DirectionCount && borders.Count == 0; dir++)
            if (IsBorder(node, NeighbourOf(node, dir))) CollectNodeEdge(borders, node, dir, villageBorderCheck);

        // The outer border is not found yet if there is no border at this node, or if the traced border surrounds a hole in the village.
        // Then go north-east to the next border.
        while (!IsOuter(borders))
        {
            // If a hole begins behind this node, skip the nodes in the hole. IsBorder() only compares the villages of two nodes, so it also
            // works for nodes that are not neighbours.
            var next = NeighbourOf(node, NorthEast);
            while (next >= 0 && IsBorder(node, next)) next = NeighbourOf(next, NorthEast);
            // The village continues behind each of its holes, so the edge of the collection is never reached here. Without this check, a
            // mistake in the search would cause an endless loop.
            if (next < 0) return;

            // Go on through the village, up to its last node before a border.
            while (!IsBorder(node, next))
            {
                node = next;
                next = NeighbourOf(node, NorthEast);
            }
            borders.Clear();
            CollectNodeEdge(borders, node, NorthEast, villageBorderCheck);
        }
    }

    /// <summary>Returns all sides of nodes at which the village ends, including those around areas that the village encloses.</summary>
    public ReadOnlySpan<int> GetAreaSides(int areaIdx)
    {
        areaSides ??= Task.FromResult(FindSides());
        return areaSides.Result[areaIdx];
    }

    /// <summary>
    /// Traces a border clockwise around a piece of land, side by side. Returns true when the border has led back to its first side. For a
    /// single node, the result is false: the search ends after all six sides, before it meets the first one again.
    /// </summary>
    /// <param name="borders">An empty list, which receives the sides of the border, packed by <see cref="AreaHelper.PackData"/>.</param>
    /// <param name="idx">Node to which the first side belongs.</param>
    /// <param name="enterDir">Direction from this node in which the first side lies.</param>
    /// <param name="checkIsBorder">Returns true when a border runs between two neighbouring nodes.</param>
    public bool CollectNodeEdge(List<int> borders, int idx, int enterDir, Func<int, int, bool> checkIsBorder)
    {
        // A border with more sides than the whole collection has will never close, so stop there.
        var maxCount = borders.Count + size.X * size.Y * Hexagon.DirectionCount;
        borders.Add(AreaHelper.PackData(idx, enterDir));

        // Go clockwise around the node, and add each side that is a border. Where the land continues, go on around the neighbour there.
        var turn = 1;
        while (turn < Hexagon.DirectionCount && borders.Count <= maxCount)
        {
            var dir = (enterDir + turn) % Hexagon.DirectionCount;
            var neighbour = NeighbourOf(idx, dir);
            if (checkIsBorder(idx, neighbour)) turn++;
            else
            {
                // The side that was added last faces an outer node. The neighbour touches the same outer node, so the border continues
                // between these two. Seen from the neighbour, the way back is the opposite direction, and the outer node comes next
                // clockwise.
                var wayBack = Hexagon.GetOppDirection(dir);
                dir = (wayBack + 1) % Hexagon.DirectionCount;
                idx = neighbour;
                enterDir = dir;
                turn = 1;
            }
            var side = AreaHelper.PackData(idx, dir);
            if (side == borders[0]) return true;
            borders.Add(side);
        }
        return false;
    }

    /// <summary>Returns the nodes of a village, from its centre outwards.</summary>
    public List<int> GetAreaNodes(int areaIdx)
    {
        cacheNodes.Clear();
        if (GetAreaFromIdx(areaIdx) is not { } area) return cacheNodes;
        cacheNodes.Add(GetLocalIndex(area.centerX, area.centerY));

        // Search ring by ring around the centre, until a ring has no node of the village.
        var countBeforeRing = 0;
        for (var distance = 1; cacheNodes.Count > countBeforeRing; distance++)
        {
            countBeforeRing = cacheNodes.Count;

            // Start at the western corner of the ring, and follow its six edges. The first edge leads to the north-east (direction 0).
            var (x, y) = Hexagon.GetNeighbourROffset(area.centerX, area.centerY, (int)Direction.West, distance);
            for (var dir = 0; dir < Hexagon.DirectionCount; dir++)
                for (var i = 0; i < distance; i++)
                {
                    var node = GetLocalIndex(x, y);
                    if (AreaOf(node) == areaIdx) cacheNodes.Add(node);
                    (x, y) = Hexagon.GetNeighbourROffset(x, y, dir);
                }
        }
        return cacheNodes;
    }

    /// <summary>Returns the nodes around a village, up to a distance of <paramref name="extend"/> nodes.</summary>
    public List<int> GetAreaExtendBorderNodes(int areaIdx, int extend)
    {
        GetAreaBorder(areaIdx, cacheBorders);
        cacheNodes.Clear();

        // Start with the village's own nodes along its border, and go outwards ring by ring.
        var visitedNodes = new HashSet<int>();
        List<int> ring = [], nextRing = [];
        foreach (var side in cacheBorders)
        {
            AreaHelper.UnpackData(side, out var node, out _);
            if (visitedNodes.Add(node)) ring.Add(node);
        }
        for (var distance = 1; distance <= extend && ring.Count > 0; distance++)
        {
            nextRing.Clear();
            foreach (var node in ring)
                for (var dir = 0; dir < Hexagon.DirectionCount; dir++)
                {
                    var neighbour = NeighbourOf(node, dir);
                    var isAroundVillage = neighbour >= 0 && AreaOf(neighbour) != areaIdx;
                    if (isAroundVillage && visitedNodes.Add(neighbour)) nextRing.Add(neighbour);
                }
            cacheNodes.AddRange(nextRing);
            (ring, nextRing) = (nextRing, ring);
        }
        return cacheNodes;
    }

    /// <summary>
    /// Returns the villages on the shortest way over roads from one village to another, including both. Returns null if there is no way, or
    /// if both are the same village.
    /// </summary>
    /// <param name="tableIds">Villages that the way may lead through. The first village has to be among them.</param>
    public List<int>? GetAreasFromTo(LuaTable tableIds, int areaFrom, int areaTo)
    {
        var allowedVillages = new HashSet<int>();
        for (var i = tableIds.Length; i > 0; i--) allowedVillages.Add(tableIds.Get<int>(i));
        return FindWay(allowedVillages, areaFrom, areaTo);
    }

    /// <summary>
    /// Returns the villages on the shortest way over roads from one village to another, including both. Returns null if there is no way, or
    /// if both are the same village.
    /// </summary>
    /// <param name="allowedVillages">Villages that the way may lead through. The first village has to be among them.</param>
    internal List<int>? FindWay(HashSet<int> allowedVillages, int areaFrom, int areaTo)
    {
        // Search from the destination outwards. For each village that is reached, store the next village on the way to the destination.
        var nextVillages = new Dictionary<int, int> { [areaTo] = -1 };
        var waiting = new Queue<int>([areaTo]);
        while (waiting.TryDequeue(out var current))
        {
            if (GetAreaFromIdx(current) is not { neighbours: { } neighbours } area) continue;
            // The way can only lead along roads. Maps list the neighbours with a road last, so skip the others. This order is not checked
            // when a map is loaded, so the road can still be missing.
            for (var i = (int)area.neighboursForPathOffset; i < neighbours.Count; i++)
            {
                var neighbour = neighbours[i];
                if (GetAreaPath(current, neighbour) is null) continue;
                if (allowedVillages.Contains(neighbour) && nextVillages.TryAdd(neighbour, current)) waiting.Enqueue(neighbour);
            }
        }
        if (areaFrom == areaTo || !nextVillages.ContainsKey(areaFrom)) return null;
        var way = new List<int>();
        for (var village = areaFrom; village >= 0; village = nextVillages[village]) way.Add(village);
        return way;
    }

    /// <summary>Fills a list with the points that lie in a rectangle of nodes, including both corners.</summary>
    public static void GetFogPointsIn(Int2 min, Int2 max, List<AreaFogPoint>? points, List<AreaFogPoint> outPoints)
    {
        outPoints.Clear();
        if (points is null) return;
        foreach (var point in points)
        {
            var isInside = point.x >= min.X && point.x <= max.X && point.y >= min.Y && point.y <= max.Y;
            if (isInside) outPoints.Add(point);
        }
    }

    /// <summary>
    /// Finds for each village all sides of its nodes at which the village ends. <see cref="AreaHelper.UnpackData"/> reads such a side.
    /// </summary>
    int[][] FindSides()
    {
        var sides = new List<int>[areas.Count];
        for (var i = 0; i < sides.Length; i++) sides[i] = [];
        for (var y = 0; y < size.Y; y++)
            for (var x = 0; x < size.X; x++)
            {
                var node = x + y * size.X;
                var area = AreaOf(node);
                if (area < 0) continue;
                for (var dir = 0; dir < Hexagon.DirectionCount; dir++)
                {
                    var (neighbourX, neighbourY) = Hexagon.GetNeighbourROffset(x, y, dir);
                    if (IsBorder(node, GetLocalIndex(neighbourX, neighbourY))) sides[area].Add(AreaHelper.PackData(node, dir));
                }
            }
        return Array.ConvertAll(sides, static found => found.ToArray());
    }

    /// <summary>Returns the neighbour of a node in a direction, or -1 outside of the collection.</summary>
    internal int NeighbourOf(int node, int dir)
    {
        var (x, y) = Hexagon.GetNeighbourROffset(node % size.X, node / size.X, dir);
        return GetLocalIndex(x, y);
    }

    /// <summary>
    /// Returns true when a traced border runs around the outside of its land, and false when it runs around a hole. Borders are traced with
    /// the land on the right, so only the outer border has more right turns than left turns.
    /// </summary>
    static bool IsOuter(List<int> borders)
    {
        var turns = 0;
        // The border turns right between two sides of the same node, and left where it goes on to the next node.
        for (var i = 0; i < borders.Count; i++)
        {
            AreaHelper.UnpackData(borders[i], out var node, out _);
            AreaHelper.UnpackData(borders[(i + 1) % borders.Count], out var nextNode, out _);
            turns += node == nextNode ? 1 : -1;
        }
        return turns > 0;
    }

    /// <summary>Returns the index of the village that contains a node, or -1 if there is none.</summary>
    int AreaOf(int node)
    {
        if (areaIds is null || (uint)node >= (uint)areaIds.Length) return -1;
        var areaId = areaIds[node];
        return areaId <= areas.Count ? areaId - 1 : -1;
    }
}
