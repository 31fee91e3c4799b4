using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A node of a map in the map editor, with flags and components that the running game does not need.</summary>
/// <remarks>
/// An assignment copies only the reference to the components. <see cref="Copy"/> and the constructor copy the components themselves.
/// </remarks>
public partial struct MapNodeEditor : INode<MapNodeEditor>
{
    /// <summary>
    /// Values that the running game does not need. The lowest four bits hold the prosperity of the land, and the bits from 22 on are flags.
    /// The bits in between are not used. An invalid node has all bits set.
    /// </summary>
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
        readonly get => BitSet.GetBits(dataPacked, bitmask: 15, index: 0);
        set => BitSet.SetBits(ref dataPacked, bitmask: 15, index: 0, value);
    }

    public bool isShoal { readonly get => GetEditorFlag(22); set => SetEditorFlag(22, value); }
    public bool isOverlappedWithSpecialPath { readonly get => GetEditorFlag(23); set => SetEditorFlag(23, value); }
    public bool isSpecialPath { readonly get => GetEditorFlag(24); set => SetEditorFlag(24, value); }
    public bool isMainland { readonly get => GetEditorFlag(25); set => SetEditorFlag(25, value); }
    public bool foregroundCoveredRoad { readonly get => GetEditorFlag(26); set => SetEditorFlag(26, value); }
    public bool isRoad { readonly get => GetEditorFlag(27); set => SetEditorFlag(27, value); }
    public bool isCustomForeground { readonly get => GetEditorFlag(28); set => SetEditorFlag(28, value); }
    public bool isOverlappedWithCustomForeground { readonly get => GetEditorFlag(29); set => SetEditorFlag(29, value); }

    /// <summary>Temporary mark that the tools of the map editor can use.</summary>
    public bool isProcessed { readonly get => GetEditorFlag(30); set => SetEditorFlag(30, value); }

    public readonly int basicData => basicDataPacked;

    public TerrainType terrainType
    {
        readonly get => (TerrainType)BitSet.GetBits(basicDataPacked, bitmask: 15, index: 0);
        set => BitSet.SetBits(ref basicDataPacked, bitmask: 15, index: 0, (int)value);
    }

    public bool isForegroundLarge { readonly get => GetGameFlag(10); set => SetGameFlag(10, value); }
    public bool isOcean { readonly get => GetGameFlag(11); set => SetGameFlag(11, value); }
    public bool isShallow { readonly get => GetGameFlag(12); set => SetGameFlag(12, value); }
    public bool isNearOcean { readonly get => GetGameFlag(13); set => SetGameFlag(13, value); }
    public bool isObstructed { readonly get => GetGameFlag(14); set => SetGameFlag(14, value); }
    public bool isCoastline { readonly get => GetGameFlag(15); set => SetGameFlag(15, value); }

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
        dataPacked = nodeEditor.dataPacked;
        basicDataPacked = nodeEditor.basicDataPacked;

        // Copy the new components before clearing the old ones, because both nodes may share the same container.
        Container? copy = null;
        if (nodeEditor.m_components is { } source)
        {
            copy = new(source.Count);
            copy.Copy(source);
        }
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

    readonly bool GetEditorFlag(int bit) => BitSet.GetBit(dataPacked, bit) != 0;
    void SetEditorFlag(int bit, bool value) => BitSet.SetBit(ref dataPacked, bit, value ? 1 : 0);
    readonly bool GetGameFlag(int bit) => BitSet.GetBit(basicDataPacked, bit) != 0;
    void SetGameFlag(int bit, bool value) => BitSet.SetBit(ref basicDataPacked, bit, value ? 1 : 0);
}
