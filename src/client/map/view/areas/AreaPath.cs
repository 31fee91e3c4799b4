using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A road between two villages, stored as runs of steps.</summary>
public sealed class AreaPath : IDisposable
{
    /// <summary>Even ones lead to a neighbour, odd ones across a corner.</summary>
    public enum PathDir { NEG_30, NEG_60, NEG_90, NEG_120, NEG_150, POS_180, POS_150, POS_120, POS_90, POS_60, POS_30, ZERO }

    /// <summary>The most steps of a run.</summary>
    public const int MaxPathLength = 15;
    public const int STARTDIR = 5;

    /// <summary>-1 until it is known.</summary>
    public int startNodeIdx = -1;

    /// <summary>The villages, from 0.</summary>
    public ushort startAreaId, endAreaId;

    public AreaCollection? collection;

    /// <summary>Each section is a list of runs.</summary>
    public readonly List<List<byte>> nodesSections = new(8);
    public byte dataPacked;

    /// <summary>The drawn line and its length at each point; null until somebody asks.</summary>
    public List<Vector2>? detailPathPoints;
    public readonly List<float> detailPathDistance = [];
    public Mesh? mesh;
    public byte runtimeFlags;

    /// <summary>The section that is drawn.</summary>
    public int mainIdx { get => BitSet.GetBits(dataPacked, 7, 0); set => BitSet.SetBits(ref dataPacked, 7, 0, value); }

    /// <summary>A road, a railway or a highway.</summary>
    public int pathType { get => BitSet.GetBits(dataPacked, 3, 3); set => BitSet.SetBits(ref dataPacked, 3, 3, value); }

    /// <summary>It is drawn in this frame already.</summary>
    public bool isDrawing { get => BitSet.GetBit(runtimeFlags, 0) != 0; set => BitSet.SetBit(ref runtimeFlags, 0, value ? 1 : 0); }

    /// <summary>Makes the mesh on first use.</summary>
    public void GenerateMesh() { }

    /// <summary>A place on the road, from 0 to 1, and the direction there.</summary>
    public bool GetPoint(float percent, bool pathDirForward, out Vector3 rpos, out Vector3 rdir)
    {
        rpos = rdir = default;
        return false;
    }

    /// <param name="version">The manifest's.</param>
    public void Load(BinaryReader reader, int version) { }
    public void Save(BinaryWriter writer) { }

    public void Dispose()
    {
        if (mesh is not null) EngineObject.DestroyNow(mesh);
    }
}
