using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>The state of a map's villages during the game, and the territories that they form.</summary>
/// <remarks>
/// An <see cref="AreaCollection"/> contains the stored data of the villages. Villages and nodes are counted from 0. The collection has to
/// begin at the first node of the map, because this class uses the same coordinates for the nodes of the map and of the collection.
/// </remarks>
public sealed partial class AreaCollectionInstance
{
    public readonly SectorManagerInstance mapInst;
    public readonly AreaCollection collection;

    /// <summary>The villages, in the same order as in the collection.</summary>
    public readonly List<AreaInstance> areaInsts;

    /// <summary>The territories by the id of their player.</summary>
    public readonly OrderedDictionary<int, AreaUnion> areaUnions = [];

    /// <summary>
    /// Number of the last frame in which the map was shown. The initial value is -2, because with -1, the map would count as shown in frame
    /// 0 (see <see cref="isShown"/>).
    /// </summary>
    int lastShownFrame = -2;

    public AreaCollectionInstance(SectorManagerInstance mapInst, AreaCollection collection)
    {
        this.mapInst = mapInst;
        this.collection = collection;
        areaInsts = [.. collection.areas.Select(static area => new AreaInstance(area))];
    }

    /// <summary>
    /// True while the map is shown. Changes on a hidden map are not animated: the animations would all play together when the map is shown
    /// again.
    /// </summary>
    bool isShown => Clock.Frame - lastShownFrame <= 1;

    /// <summary>Returns the village with the given index, or null if there is none.</summary>
    public AreaInstance? GetAreaFromIdx(int areaIdx) => (uint)areaIdx < (uint)areaInsts.Count ? areaInsts[areaIdx] : null;

    /// <summary>Returns the village that contains a node, or null if there is none.</summary>
    public AreaInstance? GetAreaFromNode(int nodeIdx) => GetAreaFromIdx(collection.GetAreaFromNode(nodeIdx)?.idx ?? -1);

    /// <inheritdoc cref="GetAreaFromNode(int)"/>
    public AreaInstance? GetAreaFromNode(int x, int y) => GetAreaFromNode(collection.GetLocalIndex(x, y));

    /// <summary>Returns the village of a node without checking the index. The node must belong to a village.</summary>
    public AreaInstance GetAreaFromNodeFast(int nodeIdx) => areaInsts[collection.areaIds![nodeIdx] - 1];

    /// <summary>Returns the index of the village that contains a node, or -1 if there is none.</summary>
    public int GetAreaIdx(int x, int y) => collection.GetAreaFromNode(collection.GetLocalIndex(x, y))?.idx ?? -1;

    /// <summary>
    /// Returns true when a border runs between two neighbouring nodes. There is no border when both nodes belong to the same territory, and
    /// are either both connected to one of its bases or both cut off.
    /// </summary>
    public bool IsUnitedBorder(int currIdx, int neighbourIdx)
    {
        if (GetAreaFromNode(currIdx) is not { union: { } union } area) return true;
        if (GetAreaFromNode(neighbourIdx) is not { } neighbour) return true;
        return neighbour.union != union || neighbour.isBaseReachable != area.isBaseReachable;
    }

    /// <summary>Returns the territory of a player. If the player has none, it is created, or null is returned.</summary>
    public AreaUnion? GetUnion(int unionId, bool createIfNotExist)
    {
        if (areaUnions.TryGetValue(unionId, out var existingUnion) || !createIfNotExist) return existingUnion;
        var union = new AreaUnion(unionId, this);
        areaUnions.Add(unionId, union);
        return union;
    }

    /// <summary>
    /// Rebuilds a territory from the given villages. Throws an exception and changes nothing if one of them does not exist.
    /// </summary>
    /// <param name="baseIdxs">The villages that are bases of the territory. This method adds the other villages to the list.</param>
    /// <param name="otherIdxs">All other villages of the territory.</param>
    public void InitUnion(int unionId, List<int> baseIdxs, List<int> otherIdxs)
    {
        foreach (var idx in baseIdxs.Concat(otherIdxs))
        {
            if (GetAreaFromIdx(idx) is not null) continue;
            throw new ArgumentOutOfRangeException(nameof(baseIdxs), idx, "A territory can't have a village that does not exist.");
        }
        var union = GetUnion(unionId, createIfNotExist: true)!;
        union.Clear();
        // ExpandAreas() only adds villages that are marked for this.
        foreach (var idx in baseIdxs) MarkForExpansion(areaInsts[idx], isBase: true);
        foreach (var idx in otherIdxs) MarkForExpansion(areaInsts[idx], isBase: false);
        baseIdxs.AddRange(otherIdxs);
        union.ExpandAreas(baseIdxs);

        static void MarkForExpansion(AreaInstance area, bool isBase)
        {
            area.isBase = isBase;
            area.isExpanding = true;
        }
    }

    public void SetUnionColor(int unionId, Color inner, Color outer)
    {
        var union = GetUnion(unionId, createIfNotExist: true)!;
        union.innerColor = inner;
        union.outerColor = outer;
    }

    /// <summary>Adds a village to a territory. Returns false if the village does not exist or already belongs to this territory.</summary>
    public bool ExpandUnion(int unionId, int areaIdx, bool isBase, bool animating)
    {
        if (GetAreaFromIdx(areaIdx) is not { } area || area.union?.id == unionId) return false;
        if (area.union is { } previousUnion)
        {
            // The scripts should have removed the village from its previous territory before. Report this, and remove the village now.
            DebugUtil.LogE($"Expand Area {areaIdx} to multi AreaUnion [{previousUnion.id}, {unionId}]");
            previousUnion.CollapseArea(area, animating: false);
        }
        var union = GetUnion(unionId, createIfNotExist: true)!;
        union.ExpandArea(area, isBase, animating && isShown);
        // Also add the lakes and mountains that are enclosed now.
        union.ExpandAreaObstructed(area);
        return true;
    }

    /// <summary>Removes a village from its territory. Returns false if the village has no territory.</summary>
    /// <param name="unionId">Not used, because the village knows its territory.</param>
    public bool CollapseUnion(int unionId, int areaIdx, bool animating)
    {
        if (GetAreaFromIdx(areaIdx) is not { union: { } union } area) return false;
        union.CollapseArea(area, animating && isShown);
        // Also remove the lakes and mountains that touch no other village of the territory.
        union.CollapseAreaObstructed(area);
        return true;
    }

    /// <summary>Removes a territory from the map and returns it. Its villages then belong to no territory.</summary>
    public AreaUnion? ClearUnion(int unionId)
    {
        if (!areaUnions.Remove(unionId, out var union)) return null;
        union.Clear();
        union.Dispose();
        return union;
    }

    public void ClearUnions()
    {
        for (var i = areaUnions.Count - 1; i >= 0; i--) ClearUnion(areaUnions.GetAt(i).Key);
    }

    /// <summary>Adapts the territories after the map was moved in the world.</summary>
    public void OnMoved()
    {
        foreach (var union in areaUnions.Values) union.OnMoved();
    }

    /// <summary>Returns true when a village is connected to a base, either itself or through a neighbour in the given territory.</summary>
    public bool IsConnectedToUnion(int unionId, int areaIdx) =>
        GetAreaFromIdx(areaIdx) is { } area
        && GetUnion(unionId, createIfNotExist: false) is { } union
        && union.IsNeighbourBaseReachable(area);

    /// <summary>
    /// Returns the lakes and mountains next to a village that become part of its territory together with the village. These are the ones
    /// whose other neighbours all belong to a territory already.
    /// </summary>
    public List<int> GetObstructedAreasNeedExpand(int areaIdx) =>
        FindObstructedNeighbours(areaIdx, obstructed => obstructed.union is null
            && obstructed.area.neighbours!.TrueForAll(other => other == areaIdx || areaInsts[other].union is not null));

    /// <summary>
    /// Returns the lakes and mountains that a territory loses together with a village: those next to the village that have no other
    /// neighbour in this territory.
    /// </summary>
    public List<int> GetObstructedAreasNeedCollapse(int areaIdx, AreaUnion union) =>
        FindObstructedNeighbours(areaIdx, obstructed => obstructed.union == union
            && obstructed.area.neighbours!.TrueForAll(other => other == areaIdx || areaInsts[other].union != union));

    /// <summary>Returns those lakes and mountains next to a village whose own neighbours are all free of the fog of war.</summary>
    public List<int> GetObstructedAreasFogUnlocked(int areaIdx) =>
        FindObstructedNeighbours(areaIdx, obstructed => obstructed.area.neighbours!.TrueForAll(other => areaInsts[other].isFogUnlock));

    /// <summary>
    /// Advances the animations of the territories, and adds the villages in view to a list. This is called once per frame.
    /// </summary>
    /// <param name="refAreas">Receives the villages in view.</param>
    /// <param name="viewMin">First node of the map in view.</param>
    /// <param name="viewMax">Last node of the map in view.</param>
    public void Update(List<AreaInstance> refAreas, Int2 viewMin, Int2 viewMax)
    {
        for (var i = 0; i < areaUnions.Count; i++)
        {
            var union = areaUnions.GetAt(i).Value;
            // The map was hidden until now, so show the final state of all changes.
            if (!isShown) union.EndAnims();
            union.Update();
        }
        lastShownFrame = Clock.Frame;

        // Villages are sorted into cells by their position. Go through the cells that are in view.
        var firstNode = Int2.Max(viewMin, collection.min) - collection.pivot;
        var lastNode = Int2.Min(viewMax, collection.max) - collection.pivot;
        if (firstNode.X > lastNode.X || firstNode.Y > lastNode.Y) return;
        var firstCell = collection.GetCellCoord(firstNode.X, firstNode.Y);
        var lastCell = collection.GetCellCoord(lastNode.X, lastNode.Y);
        for (var row = firstCell.Y; row <= lastCell.Y; row++)
            for (var column = firstCell.X; column <= lastCell.X; column++)
            {
                if (collection.GetCell(collection.CellCoordToIndex(column, row)) is not { } cell) continue;
                foreach (var idx in cell)
                {
                    var area = areaInsts[idx];
                    area.isVisible = true;
                    area.union?.isVisible = true;
                    refAreas.Add(area);
                }
            }
    }

    /// <summary>Returns the lakes and mountains next to a village that meet a condition. The list is valid until the next query.</summary>
    List<int> FindObstructedNeighbours(int areaIdx, Predicate<AreaInstance> condition)
    {
        var found = AreaCollection.cacheNodes;
        found.Clear();
        foreach (var idx in GetAreaFromIdx(areaIdx)?.area.neighbours ?? [])
        {
            var neighbour = areaInsts[idx];
            if (neighbour.area.isObstructed && condition(neighbour)) found.Add(idx);
        }
        return found;
    }
}
