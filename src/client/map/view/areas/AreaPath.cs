using System.Runtime.InteropServices;
using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// A road between two villages. It consists of sections, and a section of runs: a run is one byte with a direction and a number of steps.
/// </summary>
public sealed partial class AreaPath : IDisposable
{
    /// <summary>
    /// Direction of a step, clockwise in steps of 30 degrees, with north as the last one. A name says the angle to north: NEG is to the
    /// right of north, and POS to the left. Even values lead to a neighbouring node, odd values across a corner to the node behind it.
    /// </summary>
    public enum PathDir { NEG_30, NEG_60, NEG_90, NEG_120, NEG_150, POS_180, POS_150, POS_120, POS_90, POS_60, POS_30, ZERO }

    /// <summary>
    /// Maximum number of steps in a run, which is a straight part of the road. A longer straight part is stored as several runs.
    /// </summary>
    public const int MaxPathLength = 15;

    /// <summary>
    /// Number of <see cref="PathDir.POS_180"/>, the first direction whose name does not begin with NEG. The client itself does not use this
    /// constant.
    /// </summary>
    public const int STARTDIR = 5;

    /// <summary>Version of the manifest from which on roads have several sections.</summary>
    const int WithSections = 7;

    /// <summary>Version of the manifest from which on roads store their flags in one byte instead of four.</summary>
    const int WithShortFlags = 11;

    /// <summary>Index of the node at which the road begins, or -1 if it is not set.</summary>
    public int startNodeIdx = -1;

    /// <summary>Indices of the two villages that the road connects.</summary>
    public ushort startAreaId, endAreaId;

    public AreaCollection? collection;

    /// <summary>The sections of the road. Each is a list of runs, and a run is a direction and a number of steps in one byte.</summary>
    public readonly List<List<byte>> nodesSections = new(8);

    /// <summary>Bit field that stores <see cref="mainIdx"/> and <see cref="pathType"/>.</summary>
    public byte dataPacked;

    /// <summary>Points of the smoothed line, or null until the line is first needed.</summary>
    public List<Vector2>? detailPathPoints;

    /// <summary>Length of the smoothed line from its start up to each of its points.</summary>
    public readonly List<float> detailPathDistance = [];
    public Mesh? mesh;

    /// <summary>Bit field that stores <see cref="isDrawing"/> and <see cref="isPathPointsGenerated"/>.</summary>
    public byte runtimeFlags;

    /// <summary>Index in <see cref="nodesSections"/> of the part of the road that is drawn as a line.</summary>
    public int mainIdx
    {
        get => BitSet.GetBits(dataPacked, bitmask: 7, index: 0);
        set => BitSet.SetBits(ref dataPacked, bitmask: 7, index: 0, value);
    }

    /// <summary>Type of the road: 0 for a plain road, 1 for a railway, and 2 for a highway.</summary>
    public int pathType
    {
        get => BitSet.GetBits(dataPacked, bitmask: 3, index: 3);
        set => BitSet.SetBits(ref dataPacked, bitmask: 3, index: 3, value);
    }

    /// <summary>True when the road has already been drawn in this frame.</summary>
    public bool isDrawing { get => BitSet.GetBit(runtimeFlags, 0) != 0; set => BitSet.SetBit(ref runtimeFlags, 0, value ? 1 : 0); }

    /// <summary>True when the smoothed line was calculated, even if the road has no points.</summary>
    public bool isPathPointsGenerated
    {
        get => BitSet.GetBit(runtimeFlags, 1) != 0;
        set => BitSet.SetBit(ref runtimeFlags, 1, value ? 1 : 0);
    }

    public bool isPathPointsValid => detailPathPoints is { Count: > 0 };

    public int GetSectionCount() => nodesSections.Count;
    public List<byte>? GetSection(int idx) => (uint)idx < (uint)nodesSections.Count ? nodesSections[idx] : null;
    public void ClearSection() => nodesSections.Clear();
    public void AddSection(List<byte> section) => nodesSections.Add(section);

    public static int GetNodeLength(byte run) => run & 0xF;
    public static PathDir GetNodeDir(byte run) => (PathDir)(run >> 4);
    public static void SetNodeLength(ref byte run, int length) => run = (byte)(run & 0xF0 | length & 0xF);
    public static void SetNodeDir(ref byte run, PathDir dir) => run = (byte)(run & 0xF | (int)dir << 4);

    public int GetNodeSectionLength(int idx, int nodeIdx) => GetSection(idx) is { } section ? GetNodeLength(section[nodeIdx]) : 0;
    public PathDir GetNodeSectionDir(int idx, int nodeIdx) => GetSection(idx) is { } section ? GetNodeDir(section[nodeIdx]) : PathDir.ZERO;

    public void SetNodeSectionLength(int idx, int nodeIdx, int length) =>
        SetNodeLength(ref CollectionsMarshal.AsSpan(nodesSections[idx])[nodeIdx], length);

    public void SetNodeSectionDir(int idx, int nodeIdx, PathDir dir) =>
        SetNodeDir(ref CollectionsMarshal.AsSpan(nodesSections[idx])[nodeIdx], dir);

    /// <summary>Adds a straight part, called a run, to the last section of the road.</summary>
    /// <param name="length">Number of steps.</param>
    public void AddPathNode(int length, PathDir dir)
    {
        if (nodesSections.Count == 0) nodesSections.Add(new(16));
        nodesSections[^1].Add((byte)(length & 0xF | (int)dir << 4));
    }

    /// <summary>
    /// Adds a step to the end of the road. A step in the same direction as the one before extends the last run, up to
    /// <see cref="MaxPathLength"/> steps. Otherwise a new run begins.
    /// </summary>
    public void AddPathPoint(PathDir dir)
    {
        var lastSection = nodesSections.Count > 0 ? nodesSections[^1] : null;
        if (lastSection is { Count: > 0 })
        {
            var lastRun = lastSection[^1];
            var canExtendLastRun = GetNodeDir(lastRun) == dir && GetNodeLength(lastRun) < MaxPathLength;
            if (canExtendLastRun)
            {
                SetNodeSectionLength(nodesSections.Count - 1, lastSection.Count - 1, GetNodeLength(lastRun) + 1);
                return;
            }
        }
        AddPathNode(length: 1, dir);
    }

    /// <summary>
    /// Reverses the order of the straight parts (runs) in the last section. Each run keeps its direction, so the section still leads to the
    /// same node, but by another way.
    /// </summary>
    public void ReverseLastPath()
    {
        if (nodesSections.Count > 0) nodesSections[^1].Reverse();
    }

    public IEnumerable<byte> GetAllNodes() => nodesSections.SelectMany(static section => section);

    /// <summary>Returns the nodes of the road. A node outside of the collection is -1.</summary>
    public List<int> GetNodePath(AreaCollection collection)
    {
        var nodes = new List<int>(16);
        AddNodes(collection, nodes);
        return nodes;
    }

    /// <summary>Adds the nodes of the road to a list.</summary>
    public void GetPathNodes(List<int> nodeIdxs) => AddNodes(collection!, nodeIdxs);

    /// <summary>Reads a road from the manifest of a map.</summary>
    /// <param name="version">Version of the manifest.</param>
    public void Load(BinaryReader reader, int version)
    {
        startAreaId = reader.ReadUInt16();
        endAreaId = reader.ReadUInt16();
        startNodeIdx = reader.ReadInt32();

        // A section is a list of runs, and a run is one byte with a direction and a number of steps. This is the number of sections. Older
        // roads have only one section, and store the number of its runs here.
        var count = reader.ReadUInt16();

        // The first version stored the runs in another form, which is skipped.
        if (version <= 0) reader.ReadBytes(count * sizeof(int));
        else if (version < WithSections) nodesSections.Add([.. reader.ReadBytes(count)]);
        else
        {
            for (var i = 0; i < count; i++)
            {
                var runCount = reader.ReadUInt16();
                nodesSections.Add([.. reader.ReadBytes(runCount)]);
            }
            // These bits hold the type of the road, and the index of the section that is drawn.
            dataPacked = version < WithShortFlags ? (byte)reader.ReadInt32() : reader.ReadByte();
        }
    }

    /// <summary>Writes the road to the manifest of a map.</summary>
    public void Save(BinaryWriter writer)
    {
        writer.Write(startAreaId);
        writer.Write(endAreaId);
        writer.Write(startNodeIdx);
        writer.WriteCount16(nodesSections.Count, "sections of a road");
        foreach (var section in nodesSections)
        {
            // A run is one byte with a direction and a number of steps.
            writer.WriteCount16(section.Count, "runs of a road");
            writer.Write(CollectionsMarshal.AsSpan(section));
        }
        // These bits hold the type of the road, and the index of the section that is drawn.
        writer.Write(dataPacked);
    }

    public void Dispose()
    {
        if (mesh is not null) EngineObject.DestroyNow(mesh);
    }

    /// <summary>Follows the steps of the road from its first node, and adds each node to a list.</summary>
    void AddNodes(AreaCollection collection, List<int> nodes)
    {
        var (x, y) = collection.GetLocalCoord(startNodeIdx);
        nodes.Add(startNodeIdx);
        foreach (var section in nodesSections)
            foreach (var run in section)
            {
                // Even directions lead to a neighbouring node. Odd directions lead across a corner to the node behind it. The same node is
                // reached by two steps, one in each of the two directions next to the corner.
                var pathDir = (int)GetNodeDir(run);
                var isAcrossCorner = pathDir % 2 != 0;
                var firstDir = pathDir / 2;
                var secondDir = (firstDir + 1) % Hexagon.DirectionCount;
                for (var step = GetNodeLength(run); step > 0; step--)
                {
                    (x, y) = Hexagon.GetNeighbourROffset(x, y, firstDir);
                    if (isAcrossCorner) (x, y) = Hexagon.GetNeighbourROffset(x, y, secondDir);
                    nodes.Add(collection.GetLocalIndex(x, y));
                }
            }
    }
}
