using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>The villages of a city in play, and the territories that they form.</summary>
/// <remarks>Villages and nodes count from 0 here. The map's makers let its villages begin at its first node, so that nodes of both are the same.</remarks>
public sealed partial class AreaCollectionInstance
{
    public readonly SectorManagerInstance mapInst;
    public readonly AreaCollection collection;

    /// <summary>In the collection's order.</summary>
    public readonly List<AreaInstance> areaInsts;

    public readonly OrderedDictionary<int, AreaUnion> areaUnions = [];

    /// <summary>The frame in which the map was last shown.</summary>
    int shownIn = -2;

    public AreaCollectionInstance(SectorManagerInstance mapInst, AreaCollection collection)
    {
        (this.mapInst, this.collection) = (mapInst, collection);
        areaInsts = [.. collection.areas.Select(static area => new AreaInstance(area))];
    }

    /// <summary>Animations don't wait until somebody looks: all that has changed meanwhile would play at once.</summary>
    bool isShown => Clock.Frame - shownIn <= 1;

    /// <summary>By its number from 0; null for an unknown one.</summary>
    public AreaInstance? GetAreaFromIdx(int areaIdx) => (uint)areaIdx < (uint)areaInsts.Count ? areaInsts[areaIdx] : null;

    public AreaInstance? GetAreaFromNode(int nodeIdx) => GetAreaFromIdx(collection.GetAreaFromNode(nodeIdx)?.idx ?? -1);

    /// <inheritdoc cref="GetAreaFromNode(int)"/>
    public AreaInstance? GetAreaFromNode(int x, int y) => GetAreaFromNode(collection.GetLocalIndex(x, y));

    /// <summary>For a node that surely belongs to a village.</summary>
    public AreaInstance GetAreaFromNodeFast(int nodeIdx) => areaInsts[collection.areaIds![nodeIdx] - 1];

    /// <summary>The village, from 0, of a node; -1 for none.</summary>
    public int GetAreaIdx(int x, int y) => collection.GetAreaFromNode(collection.GetLocalIndex(x, y))?.idx ?? -1;

    /// <summary>Whether a border runs between two nodes: they are of one piece when one territory has both and reaches both from its bases, or neither.</summary>
    public bool IsUnitedBorder(int currIdx, int neighbourIdx) =>
        GetAreaFromNode(currIdx) is not { union: { } union } here || GetAreaFromNode(neighbourIdx) is not { } there || there.union != union || there.isBaseReachable != here.isBaseReachable;

    public AreaUnion? GetUnion(int unionId, bool createIfNotExist)
    {
        if (!areaUnions.TryGetValue(unionId, out var union) && createIfNotExist) areaUnions.Add(unionId, union = new(unionId, this));
        return union;
    }

    /// <summary>Makes the territory anew from these villages. One that doesn't exist is a mistake of the caller's, and nothing changes.</summary>
    public void InitUnion(int unionId, List<int> baseIdxs, List<int> otherIdxs)
    {
        foreach (var idx in baseIdxs.Concat(otherIdxs))
            if (GetAreaFromIdx(idx) is null) throw new ArgumentOutOfRangeException(nameof(baseIdxs), idx, "There is no such village.");
        var union = GetUnion(unionId, createIfNotExist: true)!;
        union.Clear();
        foreach (var idx in baseIdxs) (areaInsts[idx].isBase, areaInsts[idx].isExpanding) = (true, true);
        foreach (var idx in otherIdxs) (areaInsts[idx].isBase, areaInsts[idx].isExpanding) = (false, true);
        baseIdxs.AddRange(otherIdxs);
        union.ExpandAreas(baseIdxs);
    }

    public void SetUnionColor(int unionId, Color inner, Color outer)
    {
        var union = GetUnion(unionId, createIfNotExist: true)!;
        (union.innerColor, union.outerColor) = (inner, outer);
    }

    /// <summary>False where the territory has the village already.</summary>
    public bool ExpandUnion(int unionId, int areaIdx, bool isBase, bool animating)
    {
        if (GetAreaFromIdx(areaIdx) is not { } area || area.union?.id == unionId) return false;
        if (area.union is { } before)
        {
            DebugUtil.LogE($"Expand Area {areaIdx} to multi AreaUnion [{before.id}, {unionId}]");
            before.CollapseArea(area, animating: false);
        }
        var union = GetUnion(unionId, createIfNotExist: true)!;
        union.ExpandArea(area, isBase, animating && isShown);
        union.ExpandAreaObstructed(area);
        return true;
    }

    /// <summary>Takes the village out of whatever territory has it; false where none does.</summary>
    public bool CollapseUnion(int unionId, int areaIdx, bool animating)
    {
        if (GetAreaFromIdx(areaIdx) is not { union: { } union } area) return false;
        union.CollapseArea(area, animating && isShown);
        union.CollapseAreaObstructed(area);
        return true;
    }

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

    /// <summary>The map lies elsewhere now.</summary>
    public void OnMoved()
    {
        foreach (var union in areaUnions.Values) union.OnMoved();
    }

    /// <summary>Whether a way over neighbours leads to a base.</summary>
    public bool IsConnectedToUnion(int unionId, int areaIdx) =>
        GetAreaFromIdx(areaIdx) is { } area && GetUnion(unionId, createIfNotExist: false) is { } union && union.IsNeighbourBaseReachable(area);

    /// <summary>The lakes and mountains beside a village that are enclosed by territories now.</summary>
    public List<int> GetObstructedAreasNeedExpand(int areaIdx) =>
        FindObstructed(areaIdx, n => n.union is null && n.area.neighbours!.TrueForAll(other => other == areaIdx || areaInsts[other].union is not null));

    /// <summary>The lakes and mountains of a territory beside a village that touch nothing else of it.</summary>
    public List<int> GetObstructedAreasNeedCollapse(int areaIdx, AreaUnion union) =>
        FindObstructed(areaIdx, n => n.union == union && n.area.neighbours!.TrueForAll(other => other == areaIdx || areaInsts[other].union != union));

    /// <summary>The lakes and mountains beside a village around which no fog is left.</summary>
    public List<int> GetObstructedAreasFogUnlocked(int areaIdx) =>
        FindObstructed(areaIdx, n => n.area.neighbours!.TrueForAll(other => areaInsts[other].isFogUnlock));

    /// <summary>Once a frame: finds the villages in view, given by nodes of the map, and lets animations go on.</summary>
    public void Update(List<AreaInstance> refAreas, Int2 viewMin, Int2 viewMax)
    {
        for (var i = 0; i < areaUnions.Count; i++)
        {
            if (!isShown) areaUnions.GetAt(i).Value.EndAnims();
            areaUnions.GetAt(i).Value.Update();
        }
        shownIn = Clock.Frame;
        Int2 low = Int2.Max(viewMin, collection.min), high = Int2.Min(viewMax, collection.max);
        if (low.X > high.X || low.Y > high.Y) return;
        low = collection.GetCellCoord(low.X - collection.pivot.X, low.Y - collection.pivot.Y);
        high = collection.GetCellCoord(high.X - collection.pivot.X, high.Y - collection.pivot.Y);
        for (var row = low.Y; row <= high.Y; row++)
            for (var column = low.X; column <= high.X; column++)
                if (collection.GetCell(collection.CellCoordToIndex(column, row)) is { } cell)
                    foreach (var idx in cell)
                    {
                        var area = areaInsts[idx];
                        area.isVisible = true;
                        area.union?.isVisible = true;
                        refAreas.Add(area);
                    }
    }

    List<int> FindObstructed(int areaIdx, Predicate<AreaInstance> fits)
    {
        AreaCollection.cacheNodes.Clear();
        foreach (var neighbour in GetAreaFromIdx(areaIdx)?.area.neighbours ?? [])
            if (areaInsts[neighbour] is { area.isObstructed: true } found && fits(found)) AreaCollection.cacheNodes.Add(neighbour);
        return AreaCollection.cacheNodes;
    }
}
