using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// Holds the part of the map that the player has uncovered. The scripts receive this from the server and pass it on.
/// <see cref="FogOfWarManager"/> draws the result.
/// </summary>
/// <remarks>Nodes are given in the grid of the world.</remarks>
[Exposed]
public static partial class FogOfWarUtil
{
    /// <summary>Width in nodes of the map for which the server stores the fog.</summary>
    static int warFogCitySizeX = 1000;

    /// <summary>Width and height in nodes of a cell. The server stores the fog in cells, which are rectangles of nodes.</summary>
    static int warFogCellSizeX = 1000, warFogCellSizeY = 1000;

    /// <summary>Number of cells in a row of the map. The server stores the fog in cells, which are rectangles of nodes.</summary>
    static int warFogCellScaleX = 10;

    /// <summary>The fog of the current map.</summary>
    [NotExposed] public static readonly FogOfWarComponent fowData = new();

    /// <summary>State without fog, which replaces <see cref="fowData"/> while <see cref="tmpUnlockAllFogOfWar"/> is set.</summary>
    [NotExposed] public static readonly FogOfWarComponent tmpFowData = new();

    /// <summary>True while the fog is hidden temporarily.</summary>
    [NotExposed] public static bool tmpUnlockAllFogOfWar;

    /// <summary>The blocks of nodes that have to be drawn again, or null if no map with fog was set up.</summary>
    [NotExposed] public static FogBlock? fogBlockData;

    /// <summary>Nodes that were covered or uncovered since the fog was last drawn.</summary>
    public static List<Int2> dirtyNodeCoord = new(2048);

    /// <summary>Size of a block in nodes.</summary>
    public static Int2 DefaultNodePerBlock = new(8, 8);

    /// <summary>True when the whole fog has to be drawn again.</summary>
    public static bool refreshFog = true;

    /// <summary>
    /// Origin and size of a grid of lines on the clouds. The client only passes these values to the shader of the clouds, and the current
    /// shader draws no grid.
    /// </summary>
    public static Vector4 fowGridParam = new(0f, 0f, 200f, 200f);

    /// <summary>Lets each run of the game begin without any fog data of the run before.</summary>
    static FogOfWarUtil() => App.RunEnded += static () =>
    {
        fowData.Unbind();
        tmpFowData.Unbind();
        tmpUnlockAllFogOfWar = false;
        refreshFog = true;
        fogBlockData = null;
        dirtyNodeCoord.Clear();
    };

    /// <summary>Sets the origin and the size of the grid of lines on the clouds (see <see cref="fowGridParam"/>).</summary>
    public static void SetFowGridParam(Vector2 origin, Vector2 size)
    {
        fowGridParam = new(origin, size.X, size.Y);
        Log.Info($"@@@@@SetFowGridParam..({origin.X:0.0}, {origin.Y:0.0})|({size.X:0.0}, {size.Y:0.0})");
    }

    /// <summary>
    /// Sets the layout in which the server stores the fog: the size of the map and of a cell in nodes, and the number of cells in a row.
    /// Returns the number of nodes on the map. The width of the map has to be a multiple of the width of a cell.
    /// </summary>
    public static int InitFogCellParam(int citySizeX, int citySizeY, int cellSizeX, int cellSizeY, int scaleX)
    {
        warFogCitySizeX = citySizeX;
        warFogCellSizeX = cellSizeX;
        warFogCellSizeY = cellSizeY;
        warFogCellScaleX = scaleX;
        return citySizeX * citySizeY;
    }

    /// <summary>Returns the number of nodes on the map, or 0 without a map.</summary>
    public static int GetTotalFogCount() => fowData.isValid ? fowData.size.X * fowData.size.Y : 0;

    /// <summary>Returns the number of uncovered nodes.</summary>
    public static int GetUnlockFogCount()
    {
        if (!fowData.isValid || fowData.isFullyVisible || fowData.data is not { } data) return GetTotalFogCount();
        var count = 0;
        foreach (var word in MiscUtil.GetBitArrayData(data)) count += BitOperations.PopCount((uint)word);
        return count;
    }

    /// <summary>Hides the fog temporarily, or shows it again. The uncovered nodes are not changed.</summary>
    public static void ToggleTempUnlockAllFog(int collectionID, bool b)
    {
        tmpUnlockAllFogOfWar = b;
        if (b && MapMgr.Instance.hexWorld?.GetMapFromID(collectionID) is { } map) tmpFowData.Bind(map, isVisible: true);
        ResetFogBlockFlags();
    }

    /// <summary>Requests that the whole fog is drawn again.</summary>
    public static void ResetFogBlockFlags()
    {
        refreshFog = true;
        fogBlockData?.ResetFlags();
    }

    /// <summary>Sets up the fog for a map that is completely covered or completely uncovered.</summary>
    public static void InitFogOfWarData(int collectionID, bool fullyVisible)
    {
        if (MapMgr.Instance.hexWorld?.GetMapFromID(collectionID) is not { } map) return;
        fowData.Bind(map, fullyVisible);
        if (!fullyVisible) CoverWholeMap();
        tmpUnlockAllFogOfWar = false;
        ResetFogBlockFlags();
    }

    /// <summary>Uncovers nodes of a cell, which is a rectangle of nodes in the data of the server.</summary>
    /// <param name="is_all_covered">True if no node of the cell is uncovered.</param>
    /// <param name="is_all_clear">True if all nodes of the cell are uncovered.</param>
    /// <param name="cell_id">Index of the cell.</param>
    /// <param name="unlock_cells">One bit for each node, starting with the highest bit of the first byte. It is set when the node is
    /// uncovered.</param>
    public static void SetFogDataByCell(bool is_all_covered, bool is_all_clear, int cell_id, byte[]? unlock_cells)
    {
        var hasCellData = is_all_clear || unlock_cells is not null;
        if (is_all_covered || cell_id < 0 || !hasCellData) return;
        if (!fowData.isValid || fowData.data is not { } data) return;
        var words = MiscUtil.GetBitArrayData(data);
        // The cells are numbered row by row, with warFogCellScaleX cells in a row.
        var firstColumn = cell_id % warFogCellScaleX * warFogCellSizeX;
        var firstRow = cell_id / warFogCellScaleX * warFogCellSizeY;
        for (var row = 0; row < warFogCellSizeY; row++)
        {
            var firstNode = (long)firstColumn + (long)(firstRow + row) * warFogCitySizeX;
            // The last row of cells can extend beyond the map, so ignore the nodes there. Columns need no such check, because the width of
            // the map is a multiple of warFogCellSizeX.
            var count = (int)Math.Min(warFogCellSizeX, data.Length - firstNode);
            for (var i = 0; i < count; i++)
            {
                CalcBitPos(row * warFogCellSizeX + i, out var byteIndex, out var bitOffset);
                // Nodes beyond the end of the data stay covered.
                var uncoveredBit = is_all_clear ? 1
                    : byteIndex < unlock_cells!.Length ? unlock_cells[byteIndex] >> bitOffset & 1
                    : 0;

                // A word holds 32 nodes. The shift only uses the lowest five bits of the index, which are the position in the word.
                // PERF: Also write bits that are 0. Skipping them would need a branch that the processor could not predict.
                var node = (int)firstNode + i;
                words[node >> 5] |= uncoveredBit << node;
            }
        }
    }

    /// <summary>Lifts the whole fog, or restores it.</summary>
    public static void SetFogFullyVisible(bool fullyVisible)
    {
        fowData.isFullyVisible = fullyVisible;
        // A map that was completely uncovered from the start has no data yet, so create it.
        if (!fullyVisible && fowData is { isValid: true, data: null }) CoverWholeMap();
        ResetFogBlockFlags();
    }

    /// <summary>Covers or uncovers a single node.</summary>
    /// <param name="value">1 uncovers the node, and any other value covers it.</param>
    public static void SetAreaFogData(int x, int y, int value)
    {
        if (!fowData.isValid || fogBlockData is null || fowData.data is not { } data) return;
        if (!CalcBitIdx(x, y, fowData.pivot, fowData.size, out var bitIdx)) return;
        data[bitIdx] = value == 1;
        dirtyNodeCoord.Add(new(x, y));
        fogBlockData.SetDirty(x - fowData.pivot.X, y - fowData.pivot.Y, isDirty: true);
    }

    /// <summary>Returns 1 for an uncovered node, else 0.</summary>
    public static int GetAreaFogData(int x, int y)
    {
        if (MapMgr.Instance.hexWorld is null || !fowData.isValid) return 0;
        // A map that was completely uncovered from the start has no data.
        if (fowData.data is not { } data) return 1;
        var isUncovered = CalcBitIdx(x, y, fowData.pivot, fowData.size, out var bitIdx) && data[bitIdx];
        return isUncovered ? 1 : 0;
    }

    /// <summary>Returns true when a node is uncovered, or when the fog of the whole map is lifted.</summary>
    public static bool IsUnlocked(int x, int y, FogOfWarComponent fogComp)
    {
        if (fogComp.data is not { } data || fowData.isFullyVisible) return true;
        return CalcBitIdx(x, y, fogComp.pivot, fogComp.size, out var bitIdx) && data[bitIdx];
    }

    /// <summary>Sets the part of the ground that a light in the fog covers, as minimum x, maximum x, minimum z and maximum z.</summary>
    /// <param name="index">Number of the light, from 0 to 3.</param>
    public static void HighlightFogArea(Vector4 range, int index = 0) => FogOfWarManager.Existing?._HighlightRange[index] = range;

    /// <summary>Sets the colour of a light in the fog, a bright spot in the clouds that marks a place.</summary>
    /// <param name="index">Number of the light, from 0 to 3.</param>
    public static void SetColorOfHighLightFogArea(Color color, int index = 0) => FogOfWarManager.Existing?._HighlightColor[index] = color;

    /// <summary>Calculates the index of a node in the data of a map. Returns false if the node lies outside of the map.</summary>
    [NotExposed]
    public static bool CalcBitIdx(int x, int y, Int2 pivot, Int2 size, out int bitIdx)
    {
        var column = x - pivot.X;
        var row = y - pivot.Y;
        var isInside = (uint)column < (uint)size.X && (uint)row < (uint)size.Y;
        bitIdx = isInside ? column + row * size.X : 0;
        return isInside;
    }

    /// <summary>Returns true when a node lies on the map to which a state of the fog belongs.</summary>
    [NotExposed]
    public static bool IsCoordValid(int x, int y, FogOfWarComponent? fogComp) =>
        fogComp is not null && CalcBitIdx(x, y, fogComp.pivot, fogComp.size, out _);

    /// <summary>Calculates the position of a node's bit in the data of a cell.</summary>
    [NotExposed]
    public static void CalcBitPos(int localIndex, out int byteIndex, out int bitOffset)
    {
        byteIndex = localIndex / 8;
        bitOffset = 7 - localIndex % 8;
    }

    /// <summary>Covers the whole map, and creates the data for this if necessary.</summary>
    static void CoverWholeMap()
    {
        var size = fowData.size;
        fowData.data ??= new(size.X * size.Y);
        fowData.data.SetAll(false);
        if (fogBlockData is null) fogBlockData = new(size.X, size.Y, DefaultNodePerBlock.X, DefaultNodePerBlock.Y);
        else fogBlockData.Init(size.X, size.Y, DefaultNodePerBlock.X, DefaultNodePerBlock.Y);
    }
}
