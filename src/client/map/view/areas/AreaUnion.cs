using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>The territory of a player on one map: the villages that the player holds, and the borders around them.</summary>
public sealed partial class AreaUnion(int id, AreaCollectionInstance collectionInst) : IDisposable
{
    /// <summary>Id of the player.</summary>
    public readonly int id = id;

    public readonly AreaCollectionInstance collectionInst = collectionInst;

    /// <summary>The villages of the territory, in the order in which they joined.</summary>
    public readonly List<AreaInstance> areas = new(8);

    /// <summary>Colour of the border on its inner edge.</summary>
    public Color innerColor = new(1f, 0f, 0f);

    /// <summary>Colour of the border on its outer edge.</summary>
    public Color outerColor = new(0f, 1f, 1f);

    /// <summary>
    /// Bit field that stores <see cref="isVisible"/>, <see cref="isMeshGenerated"/> and <see cref="isRegenerating"/>.
    /// </summary>
    public byte runtimeFlags;

    public AreaCollection collection => collectionInst.collection;

    /// <summary>True when a village of the territory is in view.</summary>
    public bool isVisible { get => BitSet.GetBit(runtimeFlags, 0) != 0; set => BitSet.SetBit(ref runtimeFlags, 0, value ? 1 : 0); }

    /// <summary>True when all border loops have their meshes. This is reset whenever the border changes.</summary>
    public bool isMeshGenerated { get => BitSet.GetBit(runtimeFlags, 1) != 0; set => BitSet.SetBit(ref runtimeFlags, 1, value ? 1 : 0); }

    /// <summary>True when the next draw has to build the meshes of all border loops again.</summary>
    public bool isRegenerating { get => BitSet.GetBit(runtimeFlags, 4) != 0; set => BitSet.SetBit(ref runtimeFlags, 4, value ? 1 : 0); }

    /// <summary>Removes all villages and their borders.</summary>
    public void Clear()
    {
        foreach (var area in areas)
        {
            area.union = null;
            area.isBase = false;
            area.isBaseReachable = false;
        }
        areas.Clear();
        for (var i = borderProxies.Count - 1; i >= 0; i--) RemoveLoop(i);
    }

    /// <summary>
    /// Adds those villages of a list that are marked for this (<see cref="AreaInstance.isExpanding"/>). The borders are calculated once at
    /// the end.
    /// </summary>
    public void ExpandAreas(List<int> areaIdxs)
    {
        foreach (var idx in areaIdxs) ExpandRecursive(idx);
        ReCalculateMainbaseReachable();
        // TraceBorders() traces the borders around marked villages, so mark all of them.
        foreach (var area in areas) area.isMarked = true;
        TraceBorders();
        isMeshGenerated = false;
    }

    /// <summary>
    /// Adds a village that belongs to no territory yet, and updates the borders. Nothing changes if the village already has a territory.
    /// </summary>
    public void ExpandArea(AreaInstance area, bool isBase, bool animating)
    {
        // Remember which villages are connected to a base, to find out below for which of them this changes.
        MarkConnectedVillages();
        if (!AddArea(area, isBase)) return;
        ReCalculateMainbaseReachable();

        // MarkVillagesWithChangedConnection() compares this mark with the current state. Make them equal for the new village, because only
        // the connections of the other villages matter there.
        area.isMarked = area.isBaseReachable;
        var border = AreaCollection.cacheBorders;
        collection.GetAreaBorder(area.area.idx, border);
        var hasChanged = MarkVillagesWithChangedConnection();
        MergeBorderFromArea(border, area, hasChanged);
        isMeshGenerated = false;
        if (!animating) return;

        // A village that joins others is animated from its border, and the first village from its centre.
        var isFirstVillage = areas.Count == 1;
        var anim = GenerateAnim(area, isFirstVillage ? null : border, collapsing: false);

        // Animate the new border loop, which has no meshes yet. If the territory was out of view, older loops can be without meshes, too.
        // One of those may then be animated instead, and the new border appears at once. This is only a small flaw in the picture.
        anim.border = borderProxies.Find(static loop => loop.meshes is null);
    }

    /// <summary>Adds the lakes and mountains next to a new village that are now completely enclosed.</summary>
    public void ExpandAreaObstructed(AreaInstance area)
    {
        // Copy the result first, because adding an area overwrites the shared list.
        var enclosedAreas = collectionInst.GetObstructedAreasNeedExpand(area.area.idx).ToArray();
        foreach (var idx in enclosedAreas) ExpandArea(collectionInst.areaInsts[idx], isBase: false, animating: false);
    }

    /// <summary>Removes a village from the territory, and updates the borders.</summary>
    public void CollapseArea(AreaInstance area, bool animating)
    {
        if (area.union != this) return;
        // Remember which villages are connected to a base, to find out below for which of them this changes.
        MarkConnectedVillages();
        areas.Remove(area);
        area.union = null;
        ReCalculateMainbaseReachable();
        var border = AreaCollection.cacheBorders;
        collection.GetAreaBorder(area.area.idx, border);
        var hasChanged = MarkVillagesWithChangedConnection();
        PurgeBorderFromArea(border, area, hasChanged);
        isMeshGenerated = false;
        // The village is not connected to a base any more. PurgeBorderFromArea() still needs the previous value, so reset it only now.
        area.isBaseReachable = false;
        // Without a border, the animation uses the centre of the village: the colours of the territory withdraw to there.
        if (animating) GenerateAnim(area, border: null, collapsing: true);
    }

    /// <summary>Removes the lakes and mountains next to a lost village that touch no other village of the territory.</summary>
    public void CollapseAreaObstructed(AreaInstance area)
    {
        var separatedAreas = collectionInst.GetObstructedAreasNeedCollapse(area.area.idx, this).ToArray();
        foreach (var idx in separatedAreas) CollapseArea(collectionInst.areaInsts[idx], animating: false);
    }

    public void Dispose()
    {
        EndAnims();
        foreach (var loop in borderProxies) loop.Dispose();
        borderProxies.Clear();
    }

    /// <summary>
    /// Adds a village to the territory if it is marked for this (<see cref="AreaInstance.isExpanding"/>). Then does the same with all
    /// marked villages that can be reached from it along roads.
    /// </summary>
    void ExpandRecursive(int areaIdx)
    {
        var waiting = new Stack<int>([areaIdx]);
        while (waiting.TryPop(out var idx))
        {
            var village = collectionInst.areaInsts[idx];
            if (!village.isExpanding) continue;
            village.isExpanding = false;
            AddArea(village, village.isBase);
            // Also add the lakes and mountains that are enclosed now.
            foreach (var enclosedIdx in collectionInst.GetObstructedAreasNeedExpand(idx))
                AddArea(collectionInst.areaInsts[enclosedIdx], isBase: false);
            // The neighbours with a road come last in the list. Push them in reverse order, so that the first road is followed first.
            var area = village.area;
            for (var i = area.neighbourCount - 1; i >= area.neighboursForPathOffset; i--) waiting.Push(area.neighbours![i]);
        }
    }

    /// <summary>Adds an area to the territory. Returns false if the area already belongs to a territory.</summary>
    bool AddArea(AreaInstance area, bool isBase)
    {
        if (area.union is not null) return false;
        areas.Add(area);
        area.union = this;
        area.isBase = isBase;
        return true;
    }
}
