namespace Trelm.Map;

// This part of MapNode creates and releases the controller that shows the decorations of the node. A MapNode is only a copy of the node on
// the map, so each change of the controller is written back with SetNode.
public partial struct MapNode
{
    /// <summary>Returns true when the templates of all decorations are loaded. Unknown decorations are ignored.</summary>
    public readonly bool IsForegroundLoad(ForegroundInfoRuntime info)
    {
        if (!isValid) return true;
        for (var i = 0; i < foregroundCount; i++)
        {
            if (GetDecoration(i, info) is not { } decoration) continue;
            if (decoration.IsForegroundValid() && !decoration.IsForegroundLoaded()) return false;
        }
        return true;
    }

    /// <summary>Starts to load the templates of all decorations in the background.</summary>
    public readonly void LoadForeground(ForegroundInfoRuntime info)
    {
        if (!isValid) return;
        for (var i = 0; i < foregroundCount; i++)
        {
            if (GetDecoration(i, info) is { } decoration && decoration.IsForegroundValid()) decoration.LoadForeground();
        }
    }

    /// <summary>Returns the radius of the largest decoration.</summary>
    public readonly float GetForegroundMaxRadius(ForegroundInfoRuntime info)
    {
        var radius = 0f;
        for (var i = 0; i < foregroundCount; i++) radius = MathF.Max(radius, GetDecoration(i, info)?.radius ?? 0f);
        return radius;
    }

    /// <summary>
    /// Returns the controller for the node's small decorations, and counts the calling chunk as one more user of it. Returns null if the
    /// node has no small decorations.
    /// </summary>
    /// <param name="nodeIdx">Index of the node in the current map.</param>
    /// <param name="pos">Centre of the node in the current map.</param>
    public ForegroundCtrl? CreateCtrl(int nodeIdx, Vector2 pos, World2D world)
    {
        var hasSmallDecorations = foregroundCount > 0 && !isForegroundLarge;
        if (!hasSmallDecorations || world.mapInst is not { } map) return null;
        return GetOrCreateCtrl(nodeIdx, pos, map.mapData, out _);
    }

    /// <summary>
    /// Returns the controller for the node's large decorations, and adds them to the quadtree if they are not there yet. Returns null if
    /// the node has no large decorations.
    /// </summary>
    public ForegroundCtrl? CreateCtrl(int nodeIdx, Vector2 pos, float maxRadius, MapInfo mapInfo, TiledQuadTreeT<ForegroundCtrl> qtTree)
    {
        var hasLargeDecorations = foregroundCount > 0 && isForegroundLarge;
        if (!hasLargeDecorations) return null;
        var ctrl = GetOrCreateCtrl(nodeIdx, pos, mapInfo.mapData, out var isNew);
        if (isNew) ctrl.AddForeground(maxRadius, qtTree);
        return ctrl;
    }

    /// <summary>
    /// Counts one user less of the node's controller. Without any user left, the decorations are hidden and the controller is released.
    /// </summary>
    /// <param name="force">True to release the controller even if it has other users.</param>
    /// <param name="qtTree">Quadtree from which large decorations are removed, or null for small decorations.</param>
    public void RemoveCtrl(MapInfo mapInfo, bool force, TiledQuadTreeT<ForegroundCtrl>? qtTree)
    {
        if (foregroundCtrl is not { } ctrl) return;
        var idx = ctrl.nodeIdx;
        var hasOtherUsers = ctrl.refCount >= 2;
        if (hasOtherUsers && !force)
        {
            ctrl.refCount--;
        }
        else
        {
            ctrl.SetVisible(false, mapInfo);
            if (qtTree is not null && isForegroundLarge) ctrl.RemoveForeground(qtTree);
            ForegroundCtrl.Release(ctrl);
            foregroundCtrl = null;
        }
        // This struct is only a copy of the node on the map, so write the change back.
        mapInfo.mapData?.SetNode(idx, this, markDirty: false);
    }

    /// <summary>Gets or creates the node's controller, and counts one more user of it.</summary>
    ForegroundCtrl GetOrCreateCtrl(int nodeIdx, Vector2 pos, SectorManagerRuntime? sectorManager, out bool isNew)
    {
        isNew = foregroundCtrl is null;
        foregroundCtrl ??= ForegroundCtrl.Get();
        var ctrl = foregroundCtrl;
        ctrl.refCount = isNew ? 1 : ctrl.refCount + 1;
        ctrl.pivot = pos;
        if (isNew) ctrl.nodeIdx = nodeIdx;
        // This struct is only a copy of the node on the map, so write the change back.
        sectorManager?.SetNode(nodeIdx, this, markDirty: false);
        return ctrl;
    }

    /// <summary>Returns the kind of one of the node's decorations, or null if it is unknown on this map.</summary>
    readonly ForegroundObject? GetDecoration(int index, ForegroundInfoRuntime info)
    {
        var id = foregroundData[index] & ForegroundData.ID_MASK;
        return info.GetForegroundObject(id);
    }
}
