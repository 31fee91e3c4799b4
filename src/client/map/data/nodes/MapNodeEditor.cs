using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A node of a map in the map editor, with flags and components that the running game does not need.</summary>
/// <remarks>
/// An assignment copies only the reference to the components. <see cref="Copy"/> and the constructor copy the components themselves.
/// </remarks>
public partial struct MapNodeEditor : INode<MapNodeEditor>
{
    /// <summary>Flags and prosperity, which the running game does not need. An invalid node has all bits set.</summary>
    public int dataPacked;

    /// <summary>Values for the running game, in the same bits as in <see cref="MapNode.basicDataPacked"/>.</summary>
    public short basicDataPacked;

    Container? m_components;

    public MapNodeEditor(in MapNodeEditor refNodeEditor) => Copy(refNodeEditor);

    public static MapNodeEditor Invalid => new() { dataPacked = -1 };
    public static int SerializeSizeBytes => 12;

    public bool isValid
    {
        readonly get => dataPacked != -1;
        set => dataPacked = value ? 0 : -1;
    }

    public int prosperity
    {
        readonly get => BitSet.GetBits(dataPacked, 15, 0);
        set => BitSet.SetBits(ref dataPacked, 15, 0, value);
    }

    public bool isShoal { readonly get => HasMark(22); set => Mark(22, value); }
    public bool isOverlappedWithSpecialPath { readonly get => HasMark(23); set => Mark(23, value); }
    public bool isSpecialPath { readonly get => HasMark(24); set => Mark(24, value); }
    public bool isMainland { readonly get => HasMark(25); set => Mark(25, value); }
    public bool foregroundCoveredRoad { readonly get => HasMark(26); set => Mark(26, value); }
    public bool isRoad { readonly get => HasMark(27); set => Mark(27, value); }
    public bool isCustomForeground { readonly get => HasMark(28); set => Mark(28, value); }
    public bool isOverlappedWithCustomForeground { readonly get => HasMark(29); set => Mark(29, value); }

    /// <summary>Temporary mark that the tools of the map editor can use.</summary>
    public bool isProcessed { readonly get => HasMark(30); set => Mark(30, value); }

    public readonly int basicData => basicDataPacked;

    public TerrainType terrainType
    {
        readonly get => (TerrainType)BitSet.GetBits(basicDataPacked, 15, 0);
        set => BitSet.SetBits(ref basicDataPacked, 15, 0, (int)value);
    }

    public bool isForegroundLarge { readonly get => Has(10); set => Set(10, value); }
    public bool isOcean { readonly get => Has(11); set => Set(11, value); }
    public bool isShallow { readonly get => Has(12); set => Set(12, value); }
    public bool isNearOcean { readonly get => Has(13); set => Set(13, value); }
    public bool isObstructed { readonly get => Has(14); set => Set(14, value); }
    public bool isCoastline { readonly get => Has(15); set => Set(15, value); }

    /// <summary>True for all nodes that are not ocean. The coast is included, unlike in <see cref="MapNode"/>.</summary>
    public readonly bool isLand => !isOcean;
    public readonly bool isForest => (terrainType & TerrainType.Forest) != 0;
    public readonly bool isMountain => (terrainType & TerrainType.Mountain) != 0;
    public readonly bool isReachable => !isOcean && !isObstructed;

    /// <summary>
    /// Copies a node with its components. The old components are cleared, which also affects other nodes that share them.
    /// </summary>
    public void Copy(in MapNodeEditor nodeEditor)
    {
        (dataPacked, basicDataPacked) = (nodeEditor.dataPacked, nodeEditor.basicDataPacked);
        var source = nodeEditor.m_components;
        Container? copy = null;
        if (source is not null) (copy = new(source.Count)).Copy(source);
        m_components?.Clear();
        m_components = copy;
    }

    public void Reset() => this = default;

    /// <summary>
    /// Returns the first component of a type. If there is none, returns null, or adds and returns a new one if <paramref name="create"/> is
    /// set.
    /// </summary>
    public T? GetNodeComponent<T>(bool create) where T : MapNodeComponent, new()
    {
        if (create) m_components ??= new();
        return m_components?.Get<T>(create);
    }

    /// <summary>Adds a component. It replaces the node's component of the same type.</summary>
    public void AddNodeComponent<T>(T comp) where T : MapNodeComponent => (m_components ??= new()).Add(comp);

    readonly bool HasMark(int bit) => BitSet.GetBit(dataPacked, bit) != 0;
    void Mark(int bit, bool value) => BitSet.SetBit(ref dataPacked, bit, value ? 1 : 0);
    readonly bool Has(int bit) => BitSet.GetBit(basicDataPacked, bit) != 0;
    void Set(int bit, bool value) => BitSet.SetBit(ref basicDataPacked, bit, value ? 1 : 0);
}
