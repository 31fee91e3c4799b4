using System.Runtime.InteropServices;
using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// A rectangular group of nodes on the current map. Their small decorations, such as trees, are shown and hidden together. The higher the
/// camera is, the fewer decorations are shown.
/// </summary>
/// <remarks>Nodes on the edge between chunks belong to each of these chunks. Their controllers count how many chunks show them.</remarks>
public sealed class Chunk2D : IReset, IDisposable
{
    /// <summary>A node with decorations.</summary>
    public struct LODProxy
    {
        /// <summary>Index of the node in the world.</summary>
        public uint uidx;

        /// <summary>Index of the node in its map.</summary>
        public int idx;
        public Int2 coord;

        /// <summary>Controller that shows the decorations. Null until they are shown.</summary>
        public ForegroundCtrl? ctrl;
    }

    /// <summary>Kind of a node near the coast. It decides how the node is drawn into the height map of the ground.</summary>
    enum Shore { Coastline, Shallow, NearOcean }

    /// <summary>
    /// Nodes with decorations, by the last level of detail at which they are shown. The level rises with the height of the camera. The last
    /// list contains the nodes whose decorations are shown at every height.
    /// </summary>
    readonly List<List<LODProxy>> lodNodes = [];

    /// <summary>Nodes near the coast, which are drawn into the height map of the ground (<see cref="BakeFrustumHmap"/>).</summary>
    readonly List<(Int2 Node, Shore Kind)> hmapNodes = [];

    /// <summary>Delegate for <see cref="NodeTraveler"/>, which is created only once.</summary>
    readonly NodeVisitor<MapNode> traveler;

    public SectorManagerInstance? mapInst;

    /// <summary>Column and row of the chunk in its map.</summary>
    public Int2 coord;

    /// <summary>True from the first update in which the chunk is in view until <see cref="Back"/> hides it.</summary>
    public bool isFront;

    /// <summary>
    /// The <see cref="World2D.currentTime"/> in seconds when the chunk last came into view, or 0 after <see cref="Back"/> has hidden it.
    /// </summary>
    public float lastVisibleTime;

    /// <summary>The level of detail that is shown, or -1 while nothing is shown.</summary>
    public int currentLevel = -1;

    public Chunk2D() => traveler = NodeTraveler;

    /// <summary>Sets the position of a chunk that was taken from the pool or was hidden before.</summary>
    public void InitChunk(SectorManagerInstance map, int x, int y)
    {
        mapInst = map;
        coord = new(x, y);
        isFront = false;
        lastVisibleTime = map.world.currentTime;
    }

    /// <summary>Finds the nodes with decorations and sorts them by level of detail.</summary>
    /// <param name="lvCount">Number of levels of detail.</param>
    public void InitChunkLOD(int lvCount)
    {
        if (lodNodes.Count != lvCount)
        {
            // Lower levels usually have more nodes, so they get lists with more room.
            lodNodes.Clear();
            for (var i = 0; i < lvCount; i++) lodNodes.Add(new(2 * (lvCount - i)));
        }
        // No level is shown yet.
        currentLevel = -1;
        // Fill the lists. If the chunk was shown before, Back() has emptied them.
        CalculateCoverInfo();
    }

    /// <summary>
    /// Shows the decorations that are visible at a level of detail. This is called in every frame in which the chunk is in view.
    /// </summary>
    public void UpdateLOD(int lv)
    {
        var previousLevel = currentLevel;
        var wasFront = isFront;
        isFront = true;
        // This never applies to a chunk that has just come into view, because its previous level is -1.
        if (lv == previousLevel) return;

        // When the camera rises, the level rises as well, and fewer decorations are shown. So hide those of the previous level. If a level
        // was skipped, its decorations stay until Back() hides them, which only costs some time for drawing them.
        var hasCameraRisen = previousLevel >= 0 && previousLevel < lv;
        if (hasCameraRisen) Release(previousLevel, force: false);
        // Show the decorations of this level and of all higher ones, because decorations that are visible from higher up also appear near
        // the ground.
        for (var i = lv; i < lodNodes.Count; i++)
        {
            // The last list, whose decorations are always visible, can be switched off for debugging.
            var isLastLevel = i == lodNodes.Count - 1;
            if (!isLastLevel || mapInst!.world.showBankModel) Show(i);
        }
        // A chunk that has just come into view also adds its coast to the height map.
        if (!wasFront) DrawShore(mapInst!.world.bakeHeightCommand);
        currentLevel = lv;
    }

    /// <summary>Hides all decorations, because the chunk is no longer near the view.</summary>
    /// <param name="force">True to hide decorations even if other chunks still show them.</param>
    public void Back(bool force)
    {
        if (mapInst is not { } map) return;
        if (!force && !isFront) return;
        // IsAlive() compares this time with the clock of the world. With 0, the chunk counts as hidden for long, and can return to the
        // pool.
        lastVisibleTime = 0f;
        for (var i = 0; i < lodNodes.Count; i++)
        {
            Release(i, force);
            // A forest that a script has removed comes back when its chunk is shown again. So forget the removal, but do not show the
            // forest now (restore: false).
            foreach (ref var node in CollectionsMarshal.AsSpan(lodNodes[i])) map.world.RestoreForest(node.uidx, restore: false);
            lodNodes[i].Clear();
        }
        foreach (var (node, _) in hmapNodes) map.world.bakeHeightCommand.RemoveHmapNode(node);
        hmapNodes.Clear();
        currentLevel = -1;
        isFront = false;
    }

    /// <summary>
    /// Returns true when the chunk is in view, or when <see cref="lastVisibleTime"/> is less than the given number of seconds ago.
    /// </summary>
    public bool IsAlive(float autoReleaseTime)
    {
        if (isFront) return true;
        // With a time of 0, hidden chunks are not kept at all.
        if (autoReleaseTime <= 0.001f || mapInst is not { } map) return false;
        return map.world.currentTime - lastVisibleTime < autoReleaseTime;
    }

    /// <summary>Hides the decorations and sorts the nodes again. This is necessary when the levels of detail have changed.</summary>
    public void ReCalculateLOD(int lvCount)
    {
        for (var i = 0; i < lodNodes.Count; i++) Release(i, force: false);
        lodNodes.Clear();
        hmapNodes.Clear();
        InitChunkLOD(lvCount);
    }

    public void Reset() => mapInst = null;
    public void Dispose() => Back(force: true);

    /// <summary>Visits all nodes of the chunk to find those with decorations and those near the coast.</summary>
    void CalculateCoverInfo()
    {
        var map = mapInst!;
        var min = map.GetChunkPosition(coord.X, coord.Y, pivotToCenter: false);
        var max = min + map.chunkSize;
        var firstNode = map.GetNodeCoord(min.X, min.Y);
        var lastNode = map.GetNodeCoord(max.X, max.Y);
        // This calls NodeTraveler() for each node, which adds the node to the lists.
        map.mapData.TraveNodeInRange(firstNode, lastNode, traveler);
    }

    /// <summary>Adds a node to the lists if it has small decorations or lies near the coast.</summary>
    void NodeTraveler(Int2 nodeCoord, in MapNode node)
    {
        if (node.foregroundCount > 0 && !node.isForegroundLarge) CalculateLOD(nodeCoord, node);
        if (node.isCoastline) hmapNodes.Add((nodeCoord, Shore.Coastline));
        else if (node.isShallow) hmapNodes.Add((nodeCoord, Shore.Shallow));
        else if (node.isNearOcean) hmapNodes.Add((nodeCoord, Shore.NearOcean));
    }

    /// <summary>Adds a node to the list for its level of detail.</summary>
    void CalculateLOD(Int2 nodeCoord, in MapNode node)
    {
        var map = mapInst!;
        var idx = map.mapData.GetNodeIndex(nodeCoord.X, nodeCoord.Y);
        var (x, y) = nodeCoord + map.virtualNodePivot;
        var level = GetLastLevel(idx, node);
        lodNodes[level].Add(new() { idx = idx, uidx = map.world.GetNodeIndex(x, y), coord = nodeCoord });
    }

    /// <summary>
    /// Returns the last level of detail at which the decorations of a node are shown. The level rises with the height of the camera.
    /// </summary>
    int GetLastLevel(int idx, in MapNode node)
    {
        var map = mapInst!;
        var foregroundInfo = map.mapInfo.foregroundInfo;
        // Decorations without levels of detail (noLOD) are always visible, so they belong to the last list.
        for (var i = 0; i < node.foregroundCount; i++)
        {
            node.GetForegroundIdAngle(i, out var id, out _);
            if (foregroundInfo.GetForegroundObject(id) is { noLOD: true }) return lodNodes.Count - 1;
        }
        // When the camera rises, the trees disappear in random order. So each tree has a random number from -1 to 1. It depends on the
        // node's index in the map, so that the same trees are shown wherever the map lies in the world.
        return node.isForest
            ? map.world.GetTreeLODLevel(MathUtils.Random.GetRandomInt(idx) % 255 / 255f)
            : map.world.GetMountainLODLevel(node.GetForegroundMaxRadius(foregroundInfo));
    }

    /// <summary>Shows the decorations of a level of detail, except for forests that scripts have removed.</summary>
    void Show(int level)
    {
        var map = mapInst!;
        foreach (ref var node in CollectionsMarshal.AsSpan(lodNodes[level]))
        {
            if (node.ctrl is null && !map.world.IsForestRemoved(node.uidx))
            {
                var position = map.mapData.GetNodePosition(node.coord.X, node.coord.Y);
                node.ctrl = map.mapData.GetNode(node.coord.X, node.coord.Y).CreateCtrl(node.idx, position, map.world);
            }
            node.ctrl?.SetVisible(!node.ctrl.isHidden, map.mapInfo);
        }
    }

    /// <summary>Hides the decorations of a level of detail.</summary>
    /// <param name="force">True to hide decorations even if other chunks still show them.</param>
    void Release(int level, bool force)
    {
        var map = mapInst!;
        foreach (ref var node in CollectionsMarshal.AsSpan(lodNodes[level]))
        {
            // Chunks only show small decorations. Large ones have an element in a quadtree, and are hidden by SectorManagerRuntime.
            var hasSmallDecorations = node.ctrl is { qtElem: null };
            if (hasSmallDecorations) map.mapData.GetNode(node.coord.X, node.coord.Y).RemoveCtrl(map.mapInfo, force, qtTree: null);
            node.ctrl = null;
        }
    }

    /// <summary>
    /// Adds the nodes of the coast and of shallow water to the height map of the ground. Nodes that are only near the ocean do not change
    /// the height map.
    /// </summary>
    void DrawShore(BakeFrustumHmap heights)
    {
        foreach (var (node, kind) in hmapNodes)
        {
            if (kind == Shore.Coastline) heights.FillInCoastLineData(node);
            else if (kind == Shore.Shallow) heights.FillInShallowData(node);
        }
    }
}
