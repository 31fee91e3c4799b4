namespace Trelm.Map;

/// <summary>Divides a map into sectors, sectors into tiles, and tiles into nodes. All of them are numbered row by row.</summary>
/// <remarks>
/// Methods that convert coordinates to an index return -1 outside the valid range, and those that convert an index to coordinates return
/// (-1, -1). The other methods do not check the range.
/// </remarks>
public sealed class TerrainConfig
{
    /// <summary>
    /// Upper limits for the sizes in a file. No real map comes near them, but larger numbers would overflow or use up the memory.
    /// </summary>
    const int MaxNodes = 1 << 28, MaxSectors = 1 << 20;

    /// <summary>Columns, rows and total number of nodes in a tile. The other fields have the same form.</summary>
    public int nodesPerTileX, nodesPerTileY, nodesPerTile;
    public int tilesPerSectorX, tilesPerSectorY, tilesPerSector;

    /// <summary>Columns, rows and total number of tiles in the map. The last sectors can have tiles beyond its edge.</summary>
    public int tilesPerMapX, tilesPerMapY, tilesPerMap;
    public int nodesPerSectorX, nodesPerSectorY, nodesPerSector;
    public int sectorsPerMapX, sectorsPerMapY, sectorsPerMap;
    public int nodesPerMapX, nodesPerMapY, nodesPerMap;

    /// <summary>
    /// Sets the size of the map and of a tile in nodes, and the size of a sector in tiles. All other numbers are calculated from these.
    /// </summary>
    public void InitConfig(int w, int h, int _nodesPerTileX, int _nodesPerTileY, int _tilesPerSectorX, int _tilesPerSectorY)
    {
        nodesPerMapX = w;
        nodesPerMapY = h;
        nodesPerMap = w * h;

        nodesPerTileX = _nodesPerTileX;
        nodesPerTileY = _nodesPerTileY;
        nodesPerTile = nodesPerTileX * nodesPerTileY;

        tilesPerSectorX = _tilesPerSectorX;
        tilesPerSectorY = _tilesPerSectorY;
        tilesPerSector = tilesPerSectorX * tilesPerSectorY;

        nodesPerSectorX = nodesPerTileX * tilesPerSectorX;
        nodesPerSectorY = nodesPerTileY * tilesPerSectorY;
        nodesPerSector = nodesPerSectorX * nodesPerSectorY;

        sectorsPerMapX = (int)MathF.Ceiling((float)w / nodesPerSectorX);
        sectorsPerMapY = (int)MathF.Ceiling((float)h / nodesPerSectorY);
        sectorsPerMap = sectorsPerMapX * sectorsPerMapY;

        tilesPerMapX = sectorsPerMapX * tilesPerSectorX;
        tilesPerMapY = sectorsPerMapY * tilesPerSectorY;
        tilesPerMap = tilesPerMapX * tilesPerMapY;
    }

    /// <summary>
    /// Reads the sizes of the map, a tile and a sector. The other numbers have to be calculated from them with <see cref="InitConfig"/>.
    /// </summary>
    public void Load(BinaryReader reader)
    {
        nodesPerMapX = reader.ReadInt32();
        nodesPerMapY = reader.ReadInt32();
        nodesPerTileX = reader.ReadInt32();
        nodesPerTileY = reader.ReadInt32();
        tilesPerSectorX = reader.ReadInt32();
        tilesPerSectorY = reader.ReadInt32();
        CheckSizes();
    }

    /// <summary>Writes the size of the map and of a tile in nodes, and the size of a sector in tiles.</summary>
    public void Save(BinaryWriter writer)
    {
        writer.Write(nodesPerMapX);
        writer.Write(nodesPerMapY);
        writer.Write(nodesPerTileX);
        writer.Write(nodesPerTileY);
        writer.Write(tilesPerSectorX);
        writer.Write(tilesPerSectorY);
    }

    public int GetNodeMapIndex(int x, int y) => ToIndex(x, y, nodesPerMapX, nodesPerMapY);
    public Int2 GetNodeMapCoord(int idx) => ToCoord(idx, nodesPerMapX, nodesPerMap);

    public int GetNodeTileIndex(int x, int y) => ToIndex(x, y, nodesPerTileX, nodesPerTileY);
    public Int2 GetNodeTileCoord(int idx) => ToCoord(idx, nodesPerTileX, nodesPerTile);

    public int GetNodeSectorIndex(int x, int y) => ToIndex(x, y, nodesPerSectorX, nodesPerSectorY);
    public Int2 GetNodeSectorCoord(int idx) => ToCoord(idx, nodesPerSectorX, nodesPerSector);

    public int GetTileMapIndex(int x, int y) => ToIndex(x, y, tilesPerMapX, tilesPerMapY);
    public Int2 GetTileMapCoord(int idx) => ToCoord(idx, tilesPerMapX, tilesPerMap);

    /// <summary>Returns the index of a tile in its sector.</summary>
    public int GetTileIndex(int x, int y) => ToIndex(x, y, tilesPerSectorX, tilesPerSectorY);

    /// <summary>Returns the position of a tile in its sector.</summary>
    public Int2 GetTileCoord(int idx) => ToCoord(idx, tilesPerSectorX, tilesPerSector);

    public int GetSectorIndex(int x, int y) => ToIndex(x, y, sectorsPerMapX, sectorsPerMapY);
    public Int2 GetSectorCoord(int idx) => ToCoord(idx, sectorsPerMapX, sectorsPerMap);

    /// <summary>Gets the tile that contains a node of the map, and the position of the node in this tile.</summary>
    public void CoordToTileCoord(int x, int y, out Int2 tileCoord, out Int2 coord) =>
        Split(x, y, nodesPerTileX, nodesPerTileY, out tileCoord, out coord);

    public Int2 CoordFromTileCoord(int tileX, int tileY, int x, int y) => new(x + tileX * nodesPerTileX, y + tileY * nodesPerTileY);

    /// <summary>Gets the sector that contains a node of the map, and the position of the node in this sector.</summary>
    public void CoordToSectorCoord(int x, int y, out Int2 sectorCoord, out Int2 coord) =>
        Split(x, y, nodesPerSectorX, nodesPerSectorY, out sectorCoord, out coord);

    public Int2 CoordFromSectorCoord(int sectorX, int sectorY, int x, int y) =>
        new(x + sectorX * nodesPerSectorX, y + sectorY * nodesPerSectorY);

    /// <summary>Gets the sector that contains a tile of the map, and the position of the tile in this sector.</summary>
    public void TileToSector(int tileX, int tileY, out Int2 sectorCoord, out Int2 tileCoord) =>
        Split(tileX, tileY, tilesPerSectorX, tilesPerSectorY, out sectorCoord, out tileCoord);

    public Int2 TileFromSector(int sectorX, int sectorY, int tileX, int tileY) =>
        new(tileX + sectorX * tilesPerSectorX, tileY + sectorY * tilesPerSectorY);

    /// <summary>Returns the index of a position in a grid, counted row by row, or -1 outside of the grid.</summary>
    static int ToIndex(int x, int y, int width, int height) => (uint)x < (uint)width && (uint)y < (uint)height ? x + y * width : -1;

    /// <summary>Returns the column and row for an index in a grid, or (-1, -1) outside of the grid.</summary>
    static Int2 ToCoord(int idx, int width, int count) => (uint)idx < (uint)count ? new(idx % width, idx / width) : new(-1, -1);

    /// <summary>Gets the block of the given size that contains a position, and the position within this block.</summary>
    static void Split(int x, int y, int width, int height, out Int2 block, out Int2 positionInBlock)
    {
        block = new(x / width, y / height);
        positionInBlock = new(x % width, y % height);
    }

    /// <summary>Throws if the sizes are not valid. Sizes from a damaged file could cause a division by zero or use up the memory.</summary>
    void CheckSizes()
    {
        var isTooSmall = nodesPerMapX < 0 || nodesPerMapY < 0
            || nodesPerTileX < 1 || nodesPerTileY < 1
            || tilesPerSectorX < 1 || tilesPerSectorY < 1;

        // The numbers may be too large to multiply them as integers.
        var sectorWidth = (double)nodesPerTileX * tilesPerSectorX;
        var sectorHeight = (double)nodesPerTileY * tilesPerSectorY;
        var sectorCount = Math.Ceiling(nodesPerMapX / sectorWidth) * Math.Ceiling(nodesPerMapY / sectorHeight);
        // Count at least one sector, so that the size of a sector is also checked if the map is empty.
        var nodeCount = Math.Max(sectorCount, 1d) * sectorWidth * sectorHeight;
        var isTooLarge = sectorCount > MaxSectors || nodeCount > MaxNodes;

        if (!isTooSmall && !isTooLarge) return;
        throw new InvalidDataException(
            $"The sizes are not valid: {nodesPerMapX} x {nodesPerMapY} nodes in the map, "
            + $"{nodesPerTileX} x {nodesPerTileY} nodes in a tile, {tilesPerSectorX} x {tilesPerSectorY} tiles in a sector.");
    }
}
