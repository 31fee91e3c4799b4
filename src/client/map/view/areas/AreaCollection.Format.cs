using System.Collections;
using Trelm.Foundation;

namespace Trelm.Map;

// Reads and writes the villages as a compressed block of the map's manifest. In front of the block are its sizes in bytes before and after
// compression.
public sealed partial class AreaCollection
{
    /// <summary>
    /// Versions of the manifest that changed the compressed block with the villages. Each name says what the block has, or no longer has,
    /// from this version on.
    /// </summary>
    const int WithoutFlag = 5, WithPoints = 6, WithFogBuildings = 9, WithFogBoxes = 10,
        WithSpecialPaths = 12, WithLength = 13, WithTags = 16;

    /// <summary>
    /// Largest initial size in bytes of the buffer into which a block is unpacked. The buffer grows if the block turns out to be longer.
    /// </summary>
    const int MaxInitialBufferLength = 8 << 20;

    /// <summary>Reads the compressed villages from the manifest, and unpacks them.</summary>
    /// <param name="version">Version of the manifest.</param>
    public override void Load(BinaryReader reader, int version)
    {
        // Old blocks begin with a flag that is 0 when the map has no villages.
        if (version < WithoutFlag && reader.ReadInt32() < 1) return;
        // Only newer blocks contain their length after unpacking.
        var unpackedLength = version >= WithLength ? reader.ReadInt32() : MaxInitialBufferLength;
        var packedLength = reader.ReadInt32();
        if (packedLength < 1) return;
        var packed = reader.ReadBytes(packedLength);
        byte[]? payload = null;
        // The length may be damaged, so do not allocate more than the maximum. The buffer grows if necessary.
        var bufferLength = Math.Clamp(unpackedLength, 0, MaxInitialBufferLength);
        var length = MiscUtil.Decompress(packed, 0, packed.Length, bufferLength, ref payload, hasHeader: true);
        if (payload is null || packed.Length < packedLength)
            throw new InvalidDataException("The villages can't be unpacked, because their data is incomplete or damaged.");
        // The buffer can be longer than the unpacked data. Shorten it, because the reader reads up to the end of the array.
        Array.Resize(ref payload, length);
        Serialize(ref payload, isLoad: true, version);
    }

    /// <summary>Writes the villages to the manifest as a compressed block.</summary>
    public override void Save(BinaryWriter writer, int version)
    {
        byte[] payload = [];
        byte[]? packed = null;
        var length = Serialize(ref payload, isLoad: false, version);
        var packedLength = MiscUtil.Compress(payload, 0, length, ref packed, hasHeader: true);
        // This writes the type of the component, by which the reader recognises the villages.
        base.Save(writer, version);
        writer.Write(length);
        writer.Write(packedLength);
        writer.Write(packed!, 0, packedLength);
    }

    /// <summary>
    /// Reads the villages from unpacked bytes and returns 0, or writes them to a new array and returns the number of bytes written.
    /// </summary>
    public int Serialize(ref byte[] data, bool isLoad, int version)
    {
        if (isLoad)
        {
            using var reader = new FastBinaryReader(data, data.Length);
            Read(reader, version);
            return 0;
        }
        using var memory = new MemoryStream();
        using var writer = new BinaryWriter(memory);
        Write(writer);
        data = memory.GetBuffer();
        return (int)memory.Length;
    }

    /// <summary>Reads an unpacked block. Older versions of the manifest do not have all of its parts.</summary>
    void Read(FastBinaryReader reader, int version)
    {
        pivot = new(reader.ReadInt32(), reader.ReadInt32());
        size = new(reader.ReadInt32(), reader.ReadInt32());
        ReadAreas(reader, reader.ReadInt32());
        for (var count = reader.ReadInt32(); count > 0; count--) ReadPath(reader, version);
        if (version >= WithPoints)
        {
            var pointCount = reader.ReadByte();
            areaPoints = new(pointCount);
            for (var i = 0; i < pointCount; i++)
            {
                var point = new AreaPoint();
                point.Load(reader);
                areaPoints.Add(point);
            }
        }
        if (version >= WithFogBuildings) fogBuildings = ReadFogPoints(reader);
        if (version >= WithFogBoxes) fogBoxes = ReadFogPoints(reader);
        if (version >= WithSpecialPaths) specialAreaPaths.Load(reader, version);
        if (version < WithTags) return;
        areaTags = [];
        for (var count = reader.ReadUInt16(); count > 0; count--) areaTags.Add(ReadTag(reader));
    }

    /// <summary>Reads the villages and the village of each node, and sorts the villages into cells.</summary>
    void ReadAreas(FastBinaryReader reader, int count)
    {
        areas = [];
        if (count < 1) return;
        // The data contains a number of two bytes for each node, so it has to be at least this long.
        var isSizePossible = size.X > 0 && size.Y > 0 && (long)size.X * size.Y * sizeof(ushort) <= reader.length;
        if (!isSizePossible) throw new InvalidDataException($"The villages can't have a size of {size.X} x {size.Y} nodes.");
        cellPerCollection = new((size.X + cellSize.X - 1) / cellSize.X, (size.Y + cellSize.Y - 1) / cellSize.Y);
        areaCells = new List<ushort>?[cellPerCollection.X * cellPerCollection.Y];
        for (var i = 0; i < count; i++)
        {
            var area = new Area { idx = (ushort)i };
            area.Load(reader);
            // The neighbours from this offset on have a road. There are none yet: the roads are read later.
            area.neighboursForPathOffset = (ushort)area.neighbourCount;
            if (GetLocalIndex(area.centerX, area.centerY) < 0) throw new InvalidDataException($"Village {i} lies outside its map.");
            areas.Add(area);
            // Lakes and mountains are not listed in the cells.
            if (area.isObstructed) continue;
            var cell = GetCellCoord(area.centerX, area.centerY);
            (areaCells[CellCoordToIndex(cell.X, cell.Y)] ??= new(4)).Add(area.idx);
        }
        foreach (var area in areas)
        {
            var hasUnknownNeighbour = area.neighbours!.Exists(neighbour => neighbour >= count);
            if (hasUnknownNeighbour) throw new InvalidDataException($"Village {area.idx} has a neighbour that doesn't exist.");
        }
        areaIds = reader.ReadUInt16s(size.X * size.Y);
        // Collect the border sides of all villages in the background, because the first territory that is shown needs them.
        areaSides = Task.Run(FindSides);
    }

    /// <summary>Reads a road, and records it for the villages at both ends.</summary>
    void ReadPath(FastBinaryReader reader, int version)
    {
        var path = new AreaPath { collection = this };
        path.Load(reader, version);
        if (!areaPaths.TryAdd(AreaHelper.ComposePathKey(path.startAreaId, path.endAreaId), path))
            throw new InvalidDataException($"There are two roads between the villages {path.startAreaId} and {path.endAreaId}.");
        RecordRoad(path.startAreaId, path.endAreaId);
        RecordRoad(path.endAreaId, path.startAreaId);
    }

    /// <summary>
    /// Records that a road leads from a village to a neighbour. A road to a village that is not listed as a neighbour is ignored, so it is
    /// not found from this end.
    /// </summary>
    void RecordRoad(int areaIdx, ushort neighbourIdx)
    {
        if (GetAreaFromIdx(areaIdx) is not { neighboursForPathOffset: > 0 } area) return;
        // Neighbours with a road are stored last, so each road moves the beginning of this part of the list by one.
        if (area.neighbours!.Contains(neighbourIdx)) area.neighboursForPathOffset--;
    }

    /// <summary>Reads a list of objects that are hidden in the fog of war, or returns null if it is empty.</summary>
    static List<AreaFogPoint>? ReadFogPoints(FastBinaryReader reader)
    {
        var count = reader.ReadUInt16();
        if (count == 0) return null;
        var points = new List<AreaFogPoint>(count);
        for (var i = 0; i < count; i++)
        {
            var point = new AreaFogPoint();
            point.Load(reader);
            points.Add(point);
        }
        return points;
    }

    /// <summary>Reads a tag as a set of bits, one for each village.</summary>
    static BitArray ReadTag(FastBinaryReader reader)
    {
        var wordCount = reader.ReadUInt16();
        var words = new int[wordCount];
        for (var i = 0; i < words.Length; i++) words[i] = reader.ReadInt32();
        return new(words);
    }

    /// <summary>Writes all parts of the collection without compression.</summary>
    void Write(BinaryWriter writer)
    {
        writer.Write(pivot.X);
        writer.Write(pivot.Y);
        writer.Write(size.X);
        writer.Write(size.Y);
        // areaIds stores the index of a village plus 1 as a ushort, which limits the number of villages.
        if (areas.Count > ushort.MaxValue)
            throw new InvalidDataException($"The map can't be saved with {areas.Count} villages. The maximum is {ushort.MaxValue}.");
        writer.Write(areas.Count);
        foreach (var area in areas) area.Save(writer);
        if (areas.Count > 0)
            foreach (var id in areaIds!) writer.Write(id);
        writer.Write(areaPaths.Count);
        foreach (var path in areaPaths.Values) path.Save(writer);
        writer.WriteCount8(areaPoints?.Count ?? 0, "area points");
        foreach (var point in areaPoints ?? []) point.Save(writer);
        WriteFogPoints(writer, fogBuildings, "fog buildings");
        WriteFogPoints(writer, fogBoxes, "fog boxes");
        specialAreaPaths.Save(writer);
        writer.WriteCount16(areaTags?.Count ?? 0, "village tags");
        foreach (var tag in areaTags ?? [])
        {
            var words = MiscUtil.GetBitArrayData(tag);
            writer.WriteCount16(words.Length, "words in a tag");
            foreach (var word in words) writer.Write(word);
        }
    }

    static void WriteFogPoints(BinaryWriter writer, List<AreaFogPoint>? points, string what)
    {
        writer.WriteCount16(points?.Count ?? 0, what);
        foreach (var point in points ?? []) point.Save(writer);
    }
}
