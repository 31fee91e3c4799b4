namespace Trelm.Map;

// Access to nodes by their position in the map. Callers get a copy of the node, or an invalid node where nothing is loaded.
public abstract partial class SectorManagerT<T>
{
    public T GetNode(int x, int y) => GetLoadedSector(x, y, out var nodeInSector)?.GetNode(nodeInSector.X, nodeInSector.Y) ?? T.Invalid;

    public T GetNode(int idx)
    {
        var (x, y) = GetNodeCoord(idx);
        return GetNode(x, y);
    }

    /// <summary>Returns a node if its tile was unpacked because it is or was in view, otherwise an invalid node.</summary>
    public T GetNodeInActive(int x, int y)
    {
        config.CoordToTileCoord(x, y, out var tileCoord, out var nodeInTile);
        var tileIndex = config.GetTileMapIndex(tileCoord.X, tileCoord.Y);
        return m_activeTiles.TryGetValue(tileIndex, out var tile) ? tile.GetNode(nodeInTile.X, nodeInTile.Y) : T.Invalid;
    }

    /// <summary>Replaces a node. Has no effect where the map is not loaded.</summary>
    /// <param name="markDirty">True if the change has to be saved to the sector's file.</param>
    public void SetNode(int x, int y, in T val, bool markDirty) =>
        GetLoadedSector(x, y, out var nodeInSector)?.SetNode(nodeInSector.X, nodeInSector.Y, val, markDirty);

    /// <inheritdoc cref="SetNode(int, int, in T, bool)"/>
    public void SetNode(int idx, in T val, bool markDirty)
    {
        var (x, y) = GetNodeCoord(idx);
        SetNode(x, y, val, markDirty);
    }

    /// <summary>
    /// Calls the visitor for each valid and unpacked node in a rectangle, whose corners are included. The order is tile by tile, and row by
    /// row within a tile.
    /// </summary>
    public void TraveNodeInRange(Int2 viewMin, Int2 viewMax, NodeVisitor<T> traveler)
    {
        viewMin = Int2.Max(viewMin, Int2.Zero);
        viewMax = Int2.Min(viewMax, new(MapWidth - 1, MapHeight - 1));
        config.CoordToTileCoord(viewMin.X, viewMin.Y, out var firstTile, out _);
        config.CoordToTileCoord(viewMax.X, viewMax.Y, out var lastTile, out _);
        for (var tileY = firstTile.Y; tileY <= lastTile.Y; tileY++)
            for (var tileX = firstTile.X; tileX <= lastTile.X; tileX++)
            {
                config.TileToSector(tileX, tileY, out var sectorCoord, out var tileInSector);
                var tile = GetSector(sectorCoord.X, sectorCoord.Y)?.GetTile(tileInSector.X, tileInSector.Y);
                if (tile is null) continue;
                var firstNodeOfTile = config.CoordFromTileCoord(tileX, tileY, 0, 0);
                VisitTile(tile, firstNodeOfTile, viewMin, viewMax, traveler);
            }
    }

    /// <summary>Calls the visitor for the valid nodes of a tile that lie in the rectangle.</summary>
    void VisitTile(SectorTileT<T> tile, Int2 firstNodeOfTile, Int2 viewMin, Int2 viewMax, NodeVisitor<T> traveler)
    {
        var lastNodeInTile = new Int2(config.nodesPerTileX - 1, config.nodesPerTileY - 1);
        var min = Int2.Max(viewMin - firstNodeOfTile, Int2.Zero);
        var max = Int2.Min(viewMax - firstNodeOfTile, lastNodeInTile);
        for (var y = min.Y; y <= max.Y; y++)
            for (var x = min.X; x <= max.X; x++)
            {
                // Pass a copy, because the visitor may replace the node in the tile.
                var node = tile.GetNode(x, y);
                if (node.isValid) traveler(firstNodeOfTile + new Int2(x, y), node);
            }
    }

    /// <summary>Returns the sector of a node, or null if the node is outside the map or the sector is not loaded.</summary>
    SectorT<T>? GetLoadedSector(int x, int y, out Int2 nodeInSector)
    {
        config.CoordToSectorCoord(x, y, out var sectorCoord, out nodeInSector);
        if (!IsCoordInMap(x, y)) return null;
        var sector = GetSector(sectorCoord.X, sectorCoord.Y);
        return sector is { isLoaded: true } ? sector : null;
    }
}
