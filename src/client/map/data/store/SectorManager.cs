namespace Trelm.Map;

/// <summary>The nodes of a map: how they are cut, where they lie and who neighbours whom. What they hold comes with the stores derived from it.</summary>
/// <remarks>The map's own space has the middle of the map in its origin; a <see cref="SectorManagerInstance"/> places it in the world.</remarks>
public partial class SectorManager : IDisposable
{
    public readonly TerrainConfig config = new();

    /// <summary>In which versions the map's files are.</summary>
    public TerrainVersion version { get; protected set; } = new(ExportSetting.ExportType.Editor);

    public ExportSetting setting { get; protected init; } = new(ExportSetting.ExportType.Editor);
    public MapInfo? mapInfo { get; protected init; }
    public SectorLoader? loader { get; protected set; }

    /// <summary>Decides everything about the map that is left to chance.</summary>
    public uint randomSeed;

    /// <summary>From a node's centre to its corners, and to its edges.</summary>
    public float OuterRadius, InnerRadius;

    public Vector2 MapSize, SectorSize, TileSize;

    /// <summary>The corner of the map with the least x and z.</summary>
    public Vector2 MapOrigin;

    public Layout layoutOffsetWorld;

    /// <summary>What the map's manifest holds besides.</summary>
    public readonly Container components = new();

    public SectorManager() => config.InitConfig(1, 1, 1, 1, 1, 1);

    public int MapWidth => config.nodesPerMapX;
    public int MapHeight => config.nodesPerMapY;
    public int Count => config.nodesPerMap;

    /// <summary>The centre of node (0, 0).</summary>
    public Vector2 HexOrigin => layoutOffsetWorld.origin;

    /// <summary>For shaders: from axial coordinates to the ground, and back.</summary>
    public Vector4 HexToWorldM => layoutOffsetWorld.m0.ToVector();

    /// <inheritdoc cref="HexToWorldM"/>
    public Vector4 HexFromWorldM => layoutOffsetWorld.m1.ToVector();

    public T? GetComponent<T>(bool create) where T : SectorManagerComponent, new()
    {
        var component = components.Get<T>(create);
        component?.manager = this;
        return component;
    }

    public void AddComponent<T>(T comp) where T : SectorManagerComponent => components.Add(comp);
    public void RemoveComponent<T>() where T : SectorManagerComponent => components.Remove<T>();

    /// <summary>Lays the nodes out on the ground; after the sizes are known.</summary>
    public void InitHexagonMap(float innerRadius)
    {
        if (config.nodesPerMapX == 0 || config.nodesPerMapY == 0) return;
        (InnerRadius, OuterRadius) = (innerRadius, innerRadius / Hexagon.Sqrt3h);
        MapSize = SizeOf(config.nodesPerMapX, config.nodesPerMapY);
        SectorSize = SizeOf(config.nodesPerSectorX, config.nodesPerSectorY);
        TileSize = SizeOf(config.nodesPerTileX, config.nodesPerTileY);
        MapOrigin = MapSize * -0.5f;
        layoutOffsetWorld = new(MapOrigin + new Vector2(InnerRadius, OuterRadius), OuterRadius, 1f, Hexagon.AxialWorld[0], Hexagon.AxialWorld[1]);
    }

    /// <summary>Asks for the files under a part of the map, without waiting for them.</summary>
    public virtual void PreLoad(Vector2 min, Vector2 max) { }

    /// <summary>Once a frame: brings in what lies in view, and lets go what has long been out of it.</summary>
    public virtual void UpdateView(Vector2 min, Vector2 max, float delatTime, bool forceClearTile) { }

    /// <summary>Brings all nodes into memory.</summary>
    public virtual void LoadAll() { }

    public virtual void Dispose() { }

    Vector2 SizeOf(int width, int height) => Hexagon.CalculateSize(width, height, InnerRadius, OuterRadius);
}
