namespace Trelm.Map;

// Who shows a node's decorations. The link is kept in the store's copy of the node, so each change is written back there.
public partial struct MapNode
{
    /// <summary>Whether the templates of all its decorations are in memory; an unknown decoration is not waited for.</summary>
    public readonly bool IsForegroundLoad(ForegroundInfoRuntime info)
    {
        for (var i = 0; isValid && i < foregroundCount; i++)
            if (Decoration(i, info) is { } kind && kind.IsForegroundValid() && !kind.IsForegroundLoaded()) return false;
        return true;
    }

    /// <summary>Lets the templates of its decorations come into memory.</summary>
    public readonly void LoadForeground(ForegroundInfoRuntime info)
    {
        for (var i = 0; isValid && i < foregroundCount; i++)
            if (Decoration(i, info) is { } kind && kind.IsForegroundValid()) kind.LoadForeground();
    }

    public readonly float GetForegroundMaxRadius(ForegroundInfoRuntime info)
    {
        var radius = 0f;
        for (var i = 0; i < foregroundCount; i++) radius = MathF.Max(radius, Decoration(i, info)?.radius ?? 0f);
        return radius;
    }

    /// <summary>One more chunk shows the node's small decorations. Null for a node without.</summary>
    /// <param name="nodeIdx">Its number in the world's current map.</param>
    /// <param name="pos">Its centre in that map.</param>
    public ForegroundCtrl? CreateCtrl(int nodeIdx, Vector2 pos, World2D world) =>
        foregroundCount > 0 && !isForegroundLarge && world.mapInst is { } map ? Take(nodeIdx, pos, map.mapData, out _) : null;

    /// <summary>The node's large decorations get their place in the tree. Null for a node without.</summary>
    public ForegroundCtrl? CreateCtrl(int nodeIdx, Vector2 pos, float maxRadius, MapInfo mapInfo, TiledQuadTreeT<ForegroundCtrl> qtTree)
    {
        if (foregroundCount == 0 || !isForegroundLarge) return null;
        var ctrl = Take(nodeIdx, pos, mapInfo.mapData, out var isNew);
        if (isNew) ctrl.AddForeground(maxRadius, qtTree);
        return ctrl;
    }

    /// <summary>One less shows the node; with the last one its decorations go.</summary>
    /// <param name="force">Whoever else shows it.</param>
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
