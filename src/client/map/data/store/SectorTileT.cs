using System.Buffers.Binary;
using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A rectangle of nodes that is packed as a whole. Unpacked, it lends an array from the store.</summary>
public sealed class SectorTileT<T>(SectorT<T> sector, Int2 coord, uint randomSeed) : IDisposable where T : struct, INode<T>
{
    readonly SectorManagerT<T> manager = sector.manager;

    /// <summary>The packed nodes, as the sector's file has them.</summary>
    ArraySegment<byte> packed;

    /// <summary>The version of the packed nodes.</summary>
    int packedVersion = sector.manager.version.nodeVersion;

    ArrayWrapper<T>? nodesWrapper;

    static int NewestVersion => TerrainVersion.GetNodeVersion(ExportSetting.ExportType.Editor);

    /// <summary>Its place in the sector.</summary>
    public Int2 coord { get; } = coord;
    public uint randomSeed { get; } = randomSeed;

    /// <summary>Its place among the map's tiles.</summary>
    public Int2 mapCoord => manager.config.TileFromSector(sector.coord.X, sector.coord.Y, coord.X, coord.Y);

    /// <summary>The packed nodes have been read. Where the file has none, the nodes are blank and it stays false.</summary>
    public bool isPrepared { get; private set; }

    /// <summary>The store has seen to the decorations.</summary>
    public bool isForegroundPrepared { get; private set; }

    /// <summary>Nodes have changed since they were packed.</summary>
    public bool isDirty { get; private set; }

    /// <summary>Real time of the last <see cref="PrepareTile"/>.</summary>
    public float timeStamp { get; private set; }

    /// <summary>Row by row; none while no array is lent.</summary>
    public Span<T> nodes => nodesWrapper?.data;

    /// <summary>Keeps what the sector's file has for this tile; gives the rest of it.</summary>
    public ArraySegment<byte> Load(ArraySegment<byte> file)
    {
        var size = file.Count < sizeof(int) ? -1 : BinaryPrimitives.ReadInt32LittleEndian(file);
        if (size < 0 || size > file.Count - sizeof(int)) throw new InvalidDataException($"the file ends within tile {coord}, which is said to have {size} bytes");
        (packed, packedVersion) = (file.Slice(sizeof(int), size), manager.version.nodeVersion);
        return file[(sizeof(int) + size)..];
    }

    /// <summary>Writes the tile in the form that the store is set to. In that of the map tools, one that hasn't changed stays as it was read.</summary>
    public void Save(BinaryWriter writer)
    {
        var block = packed;
        if (manager.setting.type != ExportSetting.ExportType.Editor) block = Pack();
        else if (isDirty || manager.version.isTileUpgrade || packedVersion != NewestVersion) block = KeepPacked();
        writer.Write(block.Count);
        writer.Write(block);
    }

    /// <summary>Makes the nodes readable, unless they are.</summary>
    /// <param name="prepareForeground">The decorations, too.</param>
    public void PrepareTile(bool prepareForeground)
    {
        if (!isPrepared && packed.Count > 0) Unpack();
        nodesWrapper ??= manager.GetNodes();
        if (prepareForeground && !isForegroundPrepared)
        {
            manager.OnAfterTileLoaded(this);
            isForegroundPrepared = true;
        }
        timeStamp = Clock.RealTime;
    }

    /// <summary>Gives the nodes back. Blank ones stay: there is nothing to read them from again.</summary>
    public void UnPrepareTile()
    {
        if (isPrepared)
        {
            manager.OnBeforeTileUnloaded(this);
            if (isDirty && manager.isEditable) KeepPacked();
            ReleaseNodes();
            isPrepared = false;
            sector.activeTileCount--;
        }
        isForegroundPrepared = false;
        timeStamp = 0f;
    }

    /// <summary>Also forgets the packed nodes.</summary>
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

    void Unpack()
    {
        // those that were blank until now may have been written to
        if (nodesWrapper is { } used) used.Reset();
        else nodesWrapper = manager.GetNodes();
        try
        {
            var reader = manager.Unpack(packed);
            MathUtils.Random.InitSeed(randomSeed);
            foreach (ref var node in nodes) node.Load(reader, packedVersion, manager);
        }
        catch
        {
            // half a tile must not pass for ground
            ReleaseNodes();
            throw;
        }
        isPrepared = true;
        sector.activeTileCount++;
    }

    /// <summary>Packs the nodes as the map tools read them, and keeps that.</summary>
    ArraySegment<byte> KeepPacked()
    {
        var form = manager.setting.currentType;
        manager.setting.currentType = ExportSetting.ExportType.Editor;
        try { packed = Pack(); }
        finally { manager.setting.currentType = form; }
        packedVersion = NewestVersion;
        isDirty = false;
        if (!isPrepared)
        {
            isPrepared = true;
            sector.activeTileCount++;
        }
        return packed;
    }

    ArraySegment<byte> Pack()
    {
        if (nodesWrapper is null) throw new InvalidOperationException($"Tile {mapCoord} must be prepared before its nodes can be written.");
        using var stream = new MemoryStream(manager.CacheBufferSize);
        using var writer = new BinaryWriter(stream);
        foreach (ref var node in nodes) node.Save(writer, NewestVersion, manager);
        manager.CacheBufferSize = (int)stream.Length;
        byte[]? block = null;
        var size = MiscUtil.Compress(stream.GetBuffer(), 0, (int)stream.Length, ref block, hasHeader: true);
        return new(block!, 0, size);
    }

    void ReleaseNodes()
    {
        if (nodesWrapper is { } lent) manager.ReleaseNodes(lent);
        nodesWrapper = null;
    }
}
