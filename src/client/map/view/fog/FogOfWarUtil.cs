namespace Trelm.Map;

/// <summary>What the player has uncovered. The server says it, the scripts pass it on, and <see cref="FogOfWarManager"/> draws it.</summary>
/// <remarks>Nodes are those of the world.</remarks>
[Exposed]
public static partial class FogOfWarUtil
{
    /// <summary>The map's own fog, and what is drawn instead while everything is shown for a while.</summary>
    [NotExposed] public static readonly FogOfWarComponent fowData = new(), tmpFowData = new();

    [NotExposed] public static bool tmpUnlockAllFogOfWar;

    /// <summary>The blocks to draw; null without a map.</summary>
    [NotExposed] public static FogBlock? fogBlockData;

    /// <summary>Nodes that were set since the fog was last drawn.</summary>
    public static List<Int2> dirtyNodeCoord = new(2048);

    /// <summary>The size of a block in nodes.</summary>
    public static Int2 DefaultNodePerBlock = new(8, 8);

    /// <summary>The whole fog must be drawn anew.</summary>
    public static bool refreshFog = true;

    /// <summary>Origin and size of the grid in the fog.</summary>
    public static Vector4 fowGridParam = new(0f, 0f, 200f, 200f);

    public static void SetFowGridParam(Vector2 origin, Vector2 size) => fowGridParam = new(origin, size.X, size.Y);

    /// <summary>The server's layout: its size in nodes, that of its cells, and how many stand in a row. Gives the number of nodes.</summary>
    public static int InitFogCellParam(int citySizeX, int citySizeY, int cellSizeX, int cellSizeY, int scaleX) => citySizeX * citySizeY;

    public static int GetTotalFogCount() => 0;
    public static int GetUnlockFogCount() => 0;

    /// <summary>Shows everything for a while.</summary>
    public static void ToggleTempUnlockAllFog(int collectionID, bool b) { }

    public static void ResetFogBlockFlags() => refreshFog = true;

    /// <summary>Begins with a map that is all covered, or all open.</summary>
    public static void InitFogOfWarData(int collectionID, bool fullyVisible) { }

    /// <summary>Uncovers the nodes of a cell, of which the first is the highest bit.</summary>
    public static void SetFogDataByCell(bool is_all_covered, bool is_all_clear, int cell_id, byte[]? unlock_cells) { }

    /// <summary>Lifts the whole fog, or brings it back.</summary>
    public static void SetFogFullyVisible(bool fullyVisible)
    {
        fowData.isFullyVisible = fullyVisible;
        ResetFogBlockFlags();
    }

    /// <param name="value">1 uncovers the node.</param>
    public static void SetAreaFogData(int x, int y, int value) { }

    /// <summary>1 for an uncovered node.</summary>
    public static int GetAreaFogData(int x, int y) => 0;

    public static bool IsUnlocked(int x, int y, FogOfWarComponent fogComp) => false;

    /// <summary>Lights up a part of the ground, given by its least and greatest x, then z.</summary>
    public static void HighlightFogArea(Vector4 range, int index = 0) { }

    public static void SetColorOfHighLightFogArea(Color color, int index = 0) { }
}
