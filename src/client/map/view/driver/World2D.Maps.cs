namespace Trelm.Map;

// The maps of the world: which are loaded, where they lie, and which is shown.
public sealed partial class World2D
{
    /// <summary>The nodes of the world, which all maps share.</summary>
    public static HexagonMap HexWorld;

    /// <summary>The map that is shown; null before any is loaded.</summary>
    public SectorManagerInstance? mapInst { get; private set; }

    /// <summary>The map that is shown is a dungeon.</summary>
    public bool inDungeon => mapInst is { isDungeon: true };

    /// <summary>Lays out the nodes of the world; before any map is loaded.</summary>
    [Exposed] public static void InitHexgonMap(int width, int height, float gridInnerRadius) => HexWorld.Init(new(width, height), gridInnerRadius);

    /// <summary>Loads a map and places it; a known id is placed anew. The first map is shown at once. Null where it can't be had.</summary>
    /// <param name="pivotX">The node of the world where the map begins.</param>
    /// <param name="loadType">Chooses its place in the world; 2 for a dungeon.</param>
    [Exposed] public SectorManagerInstance? LoadMap(int id, string assetPath, int pivotX, int pivotY, int loadType) => null;

    /// <inheritdoc cref="LoadMap"/>
    [Exposed] public void LoadMapAsync(int id, string assetPath, int pivotX, int pivotY, int loadType) { }

    [Exposed] public void SetCurrentMap(int id) { }

    [Exposed] public void UnloadMap(int id) => OnMapUnloaded?.Invoke();

    /// <summary>A city's map; for an unknown one, that of city 0.</summary>
    public SectorManagerInstance? GetMapFromID(int id) => null;

    void TellLoaded() => OnMapLoaded?.Invoke();
}
