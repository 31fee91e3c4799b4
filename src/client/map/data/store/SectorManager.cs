namespace Trelm.Map;

/// <summary>
/// Layout of the nodes of a map: their division into sectors and tiles, their positions and their neighbours. Derived classes store the
/// contents of the nodes.
/// </summary>
/// <remarks>
/// Positions are relative to the centre of the map. A <see cref="SectorManagerInstance"/> converts them to positions in the world.
/// </remarks>
public partial class SectorManager : IDisposable
{
    /// <summary>Numbers of nodes, tiles and sectors.</summary>
    public readonly TerrainConfig config = new();

    /// <summary>Format versions of the map's files.</summary>
    public TerrainVersion version { get; protected set; } = new(ExportSetting.ExportType.Editor);

    /// <summary>Format in which files are written.</summary>
    public ExportSetting setting { get; protected init; } = new(ExportSetting.ExportType.Editor);
    public MapInfo? mapInfo { get; protected init; }

    /// <summary>Reads and writes the files of the map.</summary>
    public SectorLoader? loader { get; protected set; }

    /// <summary>Seed for everything that is random on the map.</summary>
    public uint randomSeed;

    /// <summary>Distance from the centre of a node to its corners (outer) and to its edges (inner).</summary>
    public float OuterRadius, InnerRadius;

    /// <summary>Width and height on the ground of the map, of a sector, and of a tile.</summary>
    public Vector2 MapSize, SectorSize, TileSize;

    /// <summary>Corner of the map with the lowest x and z.</summary>
    public Vector2 MapOrigin;

    /// <summary>Converts between nodes and positions on the map.</summary>
    public Layout layoutOffsetWorld;

    /// <summary>Additional parts of the map's manifest, such as its villages.</summary>
    public readonly Container components = new();

    /// <summary>Creates a layout with a single node. Creating or loading a map sets the real sizes.</summary>
    public SectorManager() =>
        config.InitConfig(w: 1, h: 1, _nodesPerTileX: 1, _nodesPerTileY: 1, _tilesPerSectorX: 1, _tilesPerSectorY: 1);

    public int MapWidth => config.nodesPerMapX;
    public int MapHeight => config.nodesPerMapY;
    public int Count => config.nodesPerMap;

    /// <summary>Position of the centre of node (0, 0).</summary>
    public Vector2 HexOrigin => layoutOffsetWorld.origin;

    /// <summary>
    /// Matrix for shaders. Converts axial coordinates (see <see cref="Hexagon"/>) to positions relative to <see cref="HexOrigin"/>.
    /// </summary>
    public Vector4 HexToWorldM => layoutOffsetWorld.m0.ToVector();

    /// <summary>
    /// Matrix for shaders. Converts positions relative to <see cref="HexOrigin"/> to axial coordinates (see <see cref="Hexagon"/>).
    /// </summary>
    public Vector4 HexFromWorldM => layoutOffsetWorld.m1.ToVector();

    /// <summary>Returns the component of a type. If there is none, creates it, or returns null.</summary>
    public T? GetComponent<T>(bool create) where T : SectorManagerComponent, new()
    {
        var component = components.Get<T>(create);
        component?.manager = this;
        return component;
    }

    public void AddComponent<T>(T comp) where T : SectorManagerComponent => components.Add(comp);
    public void RemoveComponent<T>() where T : SectorManagerComponent => components.Remove<T>();

    /// <summary>
    /// Computes the size of the map and the positions of its nodes. The number of nodes has to be set in <see cref="config"/> before.
    /// </summary>
    public void InitHexagonMap(float innerRadius)
    {
        if (config.nodesPerMapX == 0 || config.nodesPerMapY == 0) return;
        // In a hexagon, the inner radius is half the square root of 3 (Sqrt3h) times the outer one.
        InnerRadius = innerRadius;
        OuterRadius = innerRadius / Hexagon.Sqrt3h;
        MapSize = SizeOf(config.nodesPerMapX, config.nodesPerMapY);
        SectorSize = SizeOf(config.nodesPerSectorX, config.nodesPerSectorY);
        TileSize = SizeOf(config.nodesPerTileX, config.nodesPerTileY);
        MapOrigin = MapSize * -0.5f;
        // The layout converts between nodes and positions on the map, with one matrix for each direction.
        var firstNodeCentre = MapOrigin + new Vector2(InnerRadius, OuterRadius);
        var nodesToGround = Hexagon.AxialWorld[0];
        var groundToNodes = Hexagon.AxialWorld[1];
        layoutOffsetWorld = new(firstNodeCentre, tileSize: OuterRadius, coordinateScale: 1f, to: nodesToGround, from: groundToNodes);
    }

    /// <summary>
    /// Starts to load the files of an area in the background. Does nothing here: <see cref="SectorManagerT{T}"/> overrides this method.
    /// </summary>
    public virtual void PreLoad(Vector2 min, Vector2 max) { }

    /// <summary>
    /// Loads the area in view, and releases areas that have been out of view for some time. This is called once per frame.
    /// </summary>
    public virtual void UpdateView(Vector2 min, Vector2 max, float delatTime, bool forceClearTile) { }

    /// <summary>Loads all nodes of the map.</summary>
    public virtual void LoadAll() { }

    public virtual void Dispose() { }

    /// <summary>Returns the size on the ground of a grid of nodes.</summary>
    Vector2 SizeOf(int width, int height) => Hexagon.CalculateSize(width, height, InnerRadius, OuterRadius);
}
