using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A node of a map in the running game, with its terrain and its decorations, such as trees.</summary>
/// <remarks>
/// Callers get a copy of the node. Changes have to be written back with SetNode of the map's <see cref="SectorManagerRuntime"/>.
/// </remarks>
public partial struct MapNode : INode<MapNode>
{
    /// <summary>Not used so far.</summary>
    public byte runtimeFlags;

    /// <summary>
    /// Terrain and number of decorations. An invalid node has all bits set, so properties such as <see cref="isOcean"/> are true for it.
    /// </summary>
    public short basicDataPacked;

    public ForegroundData foregroundData;

    /// <summary>Controller that shows the decorations while the node is in view, otherwise null.</summary>
    public ForegroundCtrl? foregroundCtrl;

    public MapNode(in MapNode refNode) => Copy(refNode);

    public static MapNode Invalid => new() { basicDataPacked = -1 };
    public static int SerializeSizeBytes => 4;

    public bool isValid
    {
        readonly get => basicDataPacked != -1;
        set => basicDataPacked = (short)(value ? 0 : -1);
    }

    public int basicData { readonly get => basicDataPacked; set => basicDataPacked = (short)value; }

    public TerrainType terrainType
    {
        readonly get => (TerrainType)BitSet.GetBits(basicDataPacked, bitmask: 15, index: 0);
        set => BitSet.SetBits(ref basicDataPacked, bitmask: 15, index: 0, (int)value);
    }

    /// <summary>
    /// Number of decorations. It can be up to 7 in a file, but only <see cref="ForegroundData.Capacity"/> decorations are kept.
    /// </summary>
    public int foregroundCount
    {
        readonly get => BitSet.GetBits(basicDataPacked, bitmask: 7, index: 4);
        set => BitSet.SetBits(ref basicDataPacked, bitmask: 7, index: 4, value);
    }

    /// <summary>
    /// True when the decorations are visible from far away. <see cref="SectorManagerRuntime"/> shows them in this case, otherwise a
    /// <see cref="Chunk2D"/>.
    /// </summary>
    public bool isForegroundLarge { readonly get => GetFlag(10); set => SetFlag(10, value); }
    public bool isOcean { readonly get => GetFlag(11); set => SetFlag(11, value); }
    public bool isShallow { readonly get => GetFlag(12); set => SetFlag(12, value); }
    public bool isNearOcean { readonly get => GetFlag(13); set => SetFlag(13, value); }
    public bool isObstructed { readonly get => GetFlag(14); set => SetFlag(14, value); }
    public bool isCoastline { readonly get => GetFlag(15); set => SetFlag(15, value); }

    public readonly bool isLand => !isOcean && !isCoastline;
    public readonly bool isForest => IsTerrainType(TerrainType.Forest);
    public readonly bool isMountain => IsTerrainType(TerrainType.Mountain);
    public readonly bool isReachable => isValid && !isOcean && !isObstructed;

    /// <summary>Returns true when the node has at least one of the given terrain types.</summary>
    public readonly bool IsTerrainType(TerrainType ttype) => (terrainType & ttype) != 0;

    /// <summary>Sets a decoration and its rotation in steps of 60 degrees.</summary>
    public void SetForegroundIdAngle(int idx, int fId, int fAngle) => foregroundData[idx] = ForegroundData.Pack(fId, fAngle);

    /// <summary>Returns the id of a decoration and its rotation in steps of 60 degrees.</summary>
    public readonly void GetForegroundIdAngle(int idx, out int fId, out int fAngle)
    {
        var packed = foregroundData[idx];
        fId = packed & ForegroundData.ID_MASK;
        fAngle = packed >> ForegroundData.ID_SIZE;
    }

    /// <summary>Copies the terrain and the decorations, but not the controller that shows them.</summary>
    public void Copy(in MapNode rhs)
    {
        basicDataPacked = rhs.basicDataPacked;
        foregroundData = rhs.foregroundData;
    }

    public void Reset()
    {
        basicDataPacked = 0;
        foregroundData.Reset();
        foregroundCtrl = null;
    }

    /// <summary>Loads the node. <see cref="Reset"/> has to be called before if the node was in use.</summary>
    public void Load(BinaryReader br, int version, SectorManager? manager)
    {
        basicDataPacked = br.ReadInt16();
        if (version >= 4)
        {
            for (var i = 0; i < foregroundCount; i++) foregroundData[i] = br.ReadUInt16();
            return;
        }
        // Older formats have a component here that is no longer used, and the oldest ones another number before it. Read them only to get
        // to the next node.
        if (version < 2) br.ReadInt16();
        MapNodeComponent.LoadAndCreateComponent(br, version);
    }

    public readonly void Save(BinaryWriter bw, int version, SectorManager? manager)
    {
        bw.Write(basicDataPacked);
        for (var i = 0; i < foregroundCount; i++) bw.Write(foregroundData[i]);
    }

    readonly bool GetFlag(int bit) => BitSet.GetBit(basicDataPacked, bit) != 0;
    void SetFlag(int bit, bool value) => BitSet.SetBit(ref basicDataPacked, bit, value ? 1 : 0);
}
