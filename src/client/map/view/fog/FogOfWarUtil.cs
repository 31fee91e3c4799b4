using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>What the player has uncovered. The server says it, the scripts pass it on, and <see cref="FogOfWarManager"/> draws it.</summary>
/// <remarks>Nodes are those of the world.</remarks>
[Exposed]
public static partial class FogOfWarUtil
{
    /// <summary>The server's layout in nodes, the size of its cells, and how many of them stand in a row.</summary>
    static int warFogCitySizeX = 1000, warFogCellSizeX = 1000, warFogCellSizeY = 1000, warFogCellScaleX = 10;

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

    static FogOfWarUtil() => App.RunEnded += static () =>
    {
        fowData.Unbind();
        tmpFowData.Unbind();
        (tmpUnlockAllFogOfWar, refreshFog, fogBlockData) = (false, true, null);
        dirtyNodeCoord.Clear();
    };

    public static void SetFowGridParam(Vector2 origin, Vector2 size)
    {
        fowGridParam = new(origin, size.X, size.Y);
        Log.Info($"@@@@@SetFowGridParam..({origin.X:0.0}, {origin.Y:0.0})|({size.X:0.0}, {size.Y:0.0})");
    }

    /// <summary>The server's layout: its size in nodes, that of its cells, and how many stand in a row. Gives the number of nodes.</summary>
    public static int InitFogCellParam(int citySizeX, int citySizeY, int cellSizeX, int cellSizeY, int scaleX)
    {
        (warFogCitySizeX, warFogCellSizeX, warFogCellSizeY, warFogCellScaleX) = (citySizeX, cellSizeX, cellSizeY, scaleX);
        return citySizeX * citySizeY;
    }

    public static int GetTotalFogCount() => fowData.isValid ? fowData.size.X * fowData.size.Y : 0;

    public static int GetUnlockFogCount()
    {
        if (!fowData.isValid || fowData.isFullyVisible || fowData.data is not { } data) return GetTotalFogCount();
        var count = 0;
        foreach (var word in MiscUtil.GetBitArrayData(data)) count += BitOperations.PopCount((uint)word);
        return count;
    }

    /// <summary>Shows everything for a while.</summary>
    public static void ToggleTempUnlockAllFog(int collectionID, bool b)
    {
        tmpUnlockAllFogOfWar = b;
        if (b && MapMgr.Instance.hexWorld?.GetMapFromID(collectionID) is { } map) tmpFowData.Bind(map, isVisible: true);
        ResetFogBlockFlags();
    }

    public static void ResetFogBlockFlags()
    {
        refreshFog = true;
        fogBlockData?.ResetFlags();
    }

    /// <summary>Begins with a map that is all covered, or all open.</summary>
    public static void InitFogOfWarData(int collectionID, bool fullyVisible)
    {
        if (MapMgr.Instance.hexWorld?.GetMapFromID(collectionID) is not { } map) return;
        fowData.Bind(map, fullyVisible);
        if (!fullyVisible) Cover();
        tmpUnlockAllFogOfWar = false;
        ResetFogBlockFlags();
    }

    /// <summary>Uncovers the nodes of a cell, of which the first is the highest bit.</summary>
    public static void SetFogDataByCell(bool is_all_covered, bool is_all_clear, int cell_id, byte[]? unlock_cells)
    {
        if (is_all_covered || cell_id < 0 || unlock_cells is null && !is_all_clear || !fowData.isValid || fowData.data is not { } data) return;
        var words = MiscUtil.GetBitArrayData(data);
        var (left, bottom) = (cell_id % warFogCellScaleX * warFogCellSizeX, cell_id / warFogCellScaleX * warFogCellSizeY);
        for (var row = 0; row < warFogCellSizeY; row++)
        {
            var first = (long)left + (long)(bottom + row) * warFogCitySizeX;
            var count = (int)Math.Min(warFogCellSizeX, data.Length - first);
            for (var i = 0; i < count; i++)
            {
                CalcBitPos(row * warFogCellSizeX + i, out var place, out var bit);
                // without a branch: half of them would be guessed wrong
                var open = is_all_clear ? 1 : place < unlock_cells!.Length ? unlock_cells[place] >> bit & 1 : 0;
                var node = (int)first + i;
                words[node >> 5] |= open << node;
            }
        }
    }

    /// <summary>Lifts the whole fog, or brings it back.</summary>
    public static void SetFogFullyVisible(bool fullyVisible)
    {
        fowData.isFullyVisible = fullyVisible;
        // a map that began open has no fog yet
        if (!fullyVisible && fowData is { isValid: true, data: null }) Cover();
        ResetFogBlockFlags();
    }

    /// <param name="value">1 uncovers the node.</param>
    public static void SetAreaFogData(int x, int y, int value)
    {
        if (!fowData.isValid || fogBlockData is null || fowData.data is not { } data || !CalcBitIdx(x, y, fowData.pivot, fowData.size, out var bit)) return;
        data[bit] = value == 1;
        dirtyNodeCoord.Add(new(x, y));
        fogBlockData.SetDirty(x - fowData.pivot.X, y - fowData.pivot.Y, true);
    }

    /// <summary>1 for an uncovered node.</summary>
    public static int GetAreaFogData(int x, int y)
    {
        if (MapMgr.Instance.hexWorld is null || !fowData.isValid) return 0;
        return fowData.data is not { } data || CalcBitIdx(x, y, fowData.pivot, fowData.size, out var bit) && data[bit] ? 1 : 0;
    }

    public static bool IsUnlocked(int x, int y, FogOfWarComponent fogComp) =>
        fogComp.data is not { } data || fowData.isFullyVisible || CalcBitIdx(x, y, fogComp.pivot, fogComp.size, out var bit) && data[bit];

    /// <summary>Lights up a part of the ground, given by its least and greatest x, then z.</summary>
    public static void HighlightFogArea(Vector4 range, int index = 0) => FogOfWarManager.Existing?._HighlightRange[index] = range;

    public static void SetColorOfHighLightFogArea(Color color, int index = 0) => FogOfWarManager.Existing?._HighlightColor[index] = color;

    /// <summary>The number of a node within a map; false outside.</summary>
    [NotExposed]
    public static bool CalcBitIdx(int x, int y, Int2 pivot, Int2 size, out int bitIdx)
    {
        (x, y) = (x - pivot.X, y - pivot.Y);
        var isInside = (uint)x < (uint)size.X && (uint)y < (uint)size.Y;
        bitIdx = isInside ? x + y * size.X : 0;
        return isInside;
    }

    [NotExposed] public static bool IsCoordValid(int x, int y, FogOfWarComponent? fogComp) => fogComp is not null && CalcBitIdx(x, y, fogComp.pivot, fogComp.size, out _);

    /// <summary>Where the server's cells have a node.</summary>
    [NotExposed] public static void CalcBitPos(int localIndex, out int byteIndex, out int bitOffset) => (byteIndex, bitOffset) = (localIndex / 8, 7 - localIndex % 8);

    static void Cover()
    {
        var size = fowData.size;
        (fowData.data ??= new(size.X * size.Y)).SetAll(false);
        if (fogBlockData is null) fogBlockData = new(size.X, size.Y, DefaultNodePerBlock.X, DefaultNodePerBlock.Y);
        else fogBlockData.Init(size.X, size.Y, DefaultNodePerBlock.X, DefaultNodePerBlock.Y);
    }
}
