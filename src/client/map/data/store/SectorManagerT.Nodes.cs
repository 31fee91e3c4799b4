namespace Trelm.Map;

// Access to nodes by their position in the map. Callers get a copy of the node, or an invalid node where nothing is loaded.
public abstract partial class SectorManagerT<T>
{
    public T GetNode(int x, int y) => LoadedSector(x, y, out var place)?.GetNode(place.X, place.Y) ?? T.Invalid;

    public T GetNode(int idx)
    {
        var (x, y) = GetNodeCoord(idx);
        return GetNode(x, y);
    }

    /// <summary>Returns a node if its tile was unpacked because it is or was in view, otherwise an invalid node.</summary>
    public T GetNodeInActive(int x, int y)
    {
        config.CoordToTileCoord(x, y, out var tile, out var place);
        return m_activeTiles.TryGetValue(config.GetTileMapIndex(tile.X, tile.Y), out var active) ? active.GetNode(place.X, place.Y) : T.Invalid;
    }

    /// <summary>Replaces a node. Has no effect where the map is not loaded.</summary>
    /// <param name="markDirty">Whether the change has to be saved to the sector's file.</param>
    public void SetNode(int x, int y, in T val, bool markDirty) => LoadedSector(x, y, out var place)?.SetNode(place.X, place.Y, val, markDirty);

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
                config.TileToSector(tileX, tileY, out var sector, out var place);
                if (GetSector(sector.X, sector.Y)?.GetTile(place.X, place.Y) is { } tile) Visit(tile, config.CoordFromTileCoord(tileX, tileY, 0, 0), viewMin, viewMax, traveler);
            }
    }

    void Visit(SectorTileT<T> tile, Int2 start, Int2 viewMin, Int2 viewMax, NodeVisitor<T> traveler)
    {
        var (from, to) = (Int2.Max(viewMin - start, Int2.Zero), Int2.Min(viewMax - start, new(config.nodesPerTileX - 1, config.nodesPerTileY - 1)));
        for (var y = from.Y; y <= to.Y; y++)
            for (var x = from.X; x <= to.X; x++)
            {
                // Pass a copy, because the visitor may replace the node in the store.
                var node = tile.GetNode(x, y);
                if (node.isValid) traveler(start + new Int2(x, y), node);
            }
    }

    SectorT<T>? LoadedSector(int x, int y, out Int2 place)
    {
        config.CoordToSectorCoord(x, y, out var sector, out place);
        return IsCoordInMap(x, y) && GetSector(sector.X, sector.Y) is { isLoaded: true } loaded ? loaded : null;
    }
}
