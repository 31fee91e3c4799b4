using System.Buffers.Binary;
using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// A rectangle of nodes within a sector. The nodes are compressed as one block. While they are needed, they are unpacked into an array that
/// is borrowed from the sector manager's pool.
/// </summary>
public sealed class SectorTileT<T>(SectorT<T> sector, Int2 coord, uint randomSeed) : IDisposable where T : struct, INode<T>
{
    readonly SectorManagerT<T> manager = sector.manager;

    /// <summary>The compressed nodes, as they are in the sector's file.</summary>
    ArraySegment<byte> packed;

    /// <summary>File format version of the compressed nodes.</summary>
    int packedVersion = sector.manager.version.nodeVersion;

    /// <summary>The array with the unpacked nodes, or null while the tile is not in use.</summary>
    ArrayWrapper<T>? nodesWrapper;

    static int NewestVersion => TerrainVersion.GetNodeVersion(ExportSetting.ExportType.Editor);

    /// <summary>Position of the tile in its sector, counted in tiles.</summary>
    public Int2 coord { get; } = coord;

    /// <summary>Start value of the random numbers while the nodes are read.</summary>
    public uint randomSeed { get; } = randomSeed;

    /// <summary>Position of the tile in the whole map, counted in tiles.</summary>
    public Int2 mapCoord => manager.config.TileFromSector(sector.coord.X, sector.coord.Y, coord.X, coord.Y);

    /// <summary>
    /// True while the tile holds nodes that also exist as compressed data. Only such nodes can be released by
    /// <see cref="UnPrepareTile"/>, because they can be unpacked again.
    /// </summary>
    public bool isPrepared { get; private set; }

    /// <summary>True after the sector manager has prepared the decorations of the unpacked nodes.</summary>
    public bool isForegroundPrepared { get; private set; }

    /// <summary>True when nodes have changed since they were last compressed.</summary>
    public bool isDirty { get; private set; }

    /// <summary>Value of <see cref="Clock.RealTime"/> at the last <see cref="PrepareTile"/>.</summary>
    public float timeStamp { get; private set; }

    /// <summary>The unpacked nodes, row by row. Empty while the tile is not in use.</summary>
    public Span<T> nodes => nodesWrapper?.data;

    /// <summary>
    /// Takes the tile's compressed nodes from the start of the data. Returns the remaining data, which belongs to the following tiles.
    /// </summary>
    public ArraySegment<byte> Load(ArraySegment<byte> file)
    {
        // The data begins with the size of the compressed nodes in bytes.
        var size = file.Count < sizeof(int) ? -1 : BinaryPrimitives.ReadInt32LittleEndian(file);
        var isSizeValid = size >= 0 && size <= file.Count - sizeof(int);
        if (!isSizeValid) throw new InvalidDataException($"Tile {coord} is incomplete. Its stated size is {size} bytes.");
        packed = file.Slice(sizeof(int), size);
        packedVersion = manager.version.nodeVersion;
        return file[(sizeof(int) + size)..];
    }

    /// <summary>
    /// Writes the tile in the current export format, which <see cref="ExportSetting.type"/> returns. For the map editor, an unchanged tile
    /// is written as it was read.
    /// </summary>
    public void Save(BinaryWriter writer)
    {
        ArraySegment<byte> data;
        if (manager.setting.type != ExportSetting.ExportType.Editor)
        {
            data = Pack();
        }
        else
        {
            var isOutdated = isDirty || manager.version.isTileUpgrade || packedVersion != NewestVersion;
            if (isOutdated) UpdatePacked();
            data = packed;
        }
        writer.Write(data.Count);
        writer.Write(data);
    }

    /// <summary>Unpacks the nodes, unless they are unpacked already.</summary>
    /// <param name="prepareForeground">True to let the sector manager prepare the decorations of the nodes, too.</param>
    public void PrepareTile(bool prepareForeground)
    {
        if (!isPrepared && packed.Count > 0) Unpack();
        // A tile without saved nodes gets blank ones.
        nodesWrapper ??= manager.GetNodes();
        if (prepareForeground && !isForegroundPrepared)
        {
            manager.OnAfterTileLoaded(this);
            isForegroundPrepared = true;
        }
        timeStamp = Clock.RealTime;
    }

    /// <summary>
    /// Returns the unpacked nodes to the pool. The blank nodes of a tile that was never saved are kept, because there is no compressed data
    /// from which they could be unpacked again. For such a tile, <see cref="isPrepared"/> is false.
    /// </summary>
    public void UnPrepareTile()
    {
        if (isPrepared)
        {
            manager.OnBeforeTileUnloaded(this);
            if (isDirty && manager.isEditable) UpdatePacked();
            ReleaseNodes();
            isPrepared = false;
            sector.activeTileCount--;
        }
        isForegroundPrepared = false;
        timeStamp = 0f;
    }

    /// <summary>Releases the unpacked nodes and the compressed ones.</summary>
    public void Unload()
    {
        UnPrepareTile();
        Dispose();
    }

    public void Dispose()
    {
        ReleaseNodes();
        packed = default;
        isPrepared = isDirty = false;
    }

    public T GetNode(int x, int y) => GetNode(manager.config.GetNodeTileIndex(x, y));
    public T GetNode(int idx) => (uint)idx < (uint)nodes.Length ? nodes[idx] : T.Invalid;

    public void SetNode(int x, int y, in T val, bool dirty) => SetNode(manager.config.GetNodeTileIndex(x, y), val, dirty);

    public void SetNode(int idx, in T val, bool dirty)
    {
        if ((uint)idx >= (uint)nodes.Length) return;
        nodes[idx] = val;
        isDirty = dirty;
    }

    /// <summary>Decompresses the nodes into an array from the pool.</summary>
    void Unpack()
    {
        // The tile may still have the array of blank nodes that it used before. Reset them, because they may have been changed.
        if (nodesWrapper is not null) nodesWrapper.Reset();
        else nodesWrapper = manager.GetNodes();
        try
        {
            var reader = manager.Unpack(packed);
            // Start the random numbers with the seed of the tile, so that anything random in its nodes is the same each time.
            MathUtils.Random.InitSeed(randomSeed);
            foreach (ref var node in nodes) node.Load(reader, packedVersion, manager);
        }
        catch
        {
            // Release the nodes again, so that a partly read tile is not taken for valid ground.
            ReleaseNodes();
            throw;
        }
        isPrepared = true;
        sector.activeTileCount++;
    }

    /// <summary>Compresses the nodes in the map editor's format and keeps the result in <see cref="packed"/>.</summary>
    void UpdatePacked()
    {
        // Pack() uses the current export format, so switch to that of the map editor for this call.
        var exportType = manager.setting.currentType;
        manager.setting.currentType = ExportSetting.ExportType.Editor;
        try { packed = Pack(); }
        finally { manager.setting.currentType = exportType; }
        packedVersion = NewestVersion;
        isDirty = false;

        // A tile is prepared when its nodes also exist as compressed data, so that they can be released and unpacked again. For a tile that
        // was never saved, this becomes true here. The sector counts the prepared tiles.
        if (!isPrepared)
        {
            isPrepared = true;
            sector.activeTileCount++;
        }
    }

    /// <summary>Compresses the nodes in the sector manager's current export format.</summary>
    ArraySegment<byte> Pack()
    {
        if (nodesWrapper is null)
            throw new InvalidOperationException($"Tile {mapCoord} is not unpacked. Call PrepareTile() before saving it.");
        using var stream = new MemoryStream(manager.CacheBufferSize);
        using var writer = new BinaryWriter(stream);
        foreach (ref var node in nodes) node.Save(writer, NewestVersion, manager);
        var uncompressedSize = (int)stream.Length;
        // The manager needs a buffer for the largest tile. Setting a smaller size than before has no effect.
        manager.CacheBufferSize = uncompressedSize;
        byte[]? compressed = null;
        var compressedSize = MiscUtil.Compress(stream.GetBuffer(), 0, uncompressedSize, ref compressed, hasHeader: true);
        return new(compressed!, 0, compressedSize);
    }

    void ReleaseNodes()
    {
        if (nodesWrapper is not null) manager.ReleaseNodes(nodesWrapper);
        nodesWrapper = null;
    }
}
