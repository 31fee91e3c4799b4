namespace Trelm.Map;

// The controller that shows the decorations of a node. A MapNode is a copy of the node in the store, so each change of the controller is
// written back there.
public partial struct MapNode
{
    /// <summary>Whether the templates of all decorations are loaded. Unknown decorations are ignored.</summary>
    public readonly bool IsForegroundLoad(ForegroundInfoRuntime info)
    {
        for (var i = 0; isValid && i < foregroundCount; i++)
            if (Decoration(i, info) is { } kind && kind.IsForegroundValid() && !kind.IsForegroundLoaded()) return false;
        return true;
    }

    /// <summary>Starts to load the templates of all decorations in the background.</summary>
    public readonly void LoadForeground(ForegroundInfoRuntime info)
    {
        for (var i = 0; isValid && i < foregroundCount; i++)
            if (Decoration(i, info) is { } kind && kind.IsForegroundValid()) kind.LoadForeground();
    }

    /// <summary>Returns the radius of the largest decoration.</summary>
    public readonly float GetForegroundMaxRadius(ForegroundInfoRuntime info)
    {
        var radius = 0f;
        for (var i = 0; i < foregroundCount; i++) radius = MathF.Max(radius, Decoration(i, info)?.radius ?? 0f);
        return radius;
    }

    /// <summary>
    /// Returns the controller for the node's small decorations, and counts the calling chunk as one more user of it. Returns null if the
    /// node has no small decorations.
    /// </summary>
    /// <param name="nodeIdx">Index of the node in the current map.</param>
    /// <param name="pos">Centre of the node in the current map.</param>
    public ForegroundCtrl? CreateCtrl(int nodeIdx, Vector2 pos, World2D world) =>
        foregroundCount > 0 && !isForegroundLarge && world.mapInst is { } map ? Take(nodeIdx, pos, map.mapData, out _) : null;

    /// <summary>
    /// Returns the controller for the node's large decorations, and adds them to the quadtree if they are not there yet. Returns null if
    /// the node has no large decorations.
    /// </summary>
    public ForegroundCtrl? CreateCtrl(int nodeIdx, Vector2 pos, float maxRadius, MapInfo mapInfo, TiledQuadTreeT<ForegroundCtrl> qtTree)
    {
        if (foregroundCount == 0 || !isForegroundLarge) return null;
        var ctrl = Take(nodeIdx, pos, mapInfo.mapData, out var isNew);
        if (isNew) ctrl.AddForeground(maxRadius, qtTree);
        return ctrl;
    }

    /// <summary>
    /// Counts one user less of the node's controller. Without any user left, the decorations are hidden and the controller is released.
    /// </summary>
    /// <param name="force">Whether to release the controller even if it has other users.</param>
    public void RemoveCtrl(MapInfo mapInfo, bool force, TiledQuadTreeT<ForegroundCtrl>? qtTree)
    {
        if (foregroundCtrl is not { } ctrl) return;
        var idx = ctrl.nodeIdx;
        if (ctrl.refCount >= 2 && !force) ctrl.refCount--;
        else
        {
            ctrl.SetVisible(false, mapInfo);
            if (qtTree is not null && isForegroundLarge) ctrl.RemoveForeground(qtTree);
            ForegroundCtrl.Release(ctrl);
            foregroundCtrl = null;
        }
        mapInfo.mapData?.SetNode(idx, this, markDirty: false);
    }

    /// <summary>Gets or creates the node's controller, and counts one more user of it.</summary>
    ForegroundCtrl Take(int nodeIdx, Vector2 pos, SectorManagerRuntime? store, out bool isNew)
    {
        isNew = foregroundCtrl is null;
        var ctrl = foregroundCtrl ??= ForegroundCtrl.Get();
        ctrl.refCount = isNew ? 1 : ctrl.refCount + 1;
        ctrl.pivot = pos;
        if (isNew) ctrl.nodeIdx = nodeIdx;
        store?.SetNode(nodeIdx, this, markDirty: false);
        return ctrl;
    }

    readonly ForegroundObject? Decoration(int i, ForegroundInfoRuntime info) => info.GetForegroundObject(foregroundData[i] & ForegroundData.ID_MASK);
}
