using Trelm.Foundation;

namespace Trelm.MapGen;

/// <summary>
/// Stores the navigation data for a rectangle of map cells: the points that paths lead through, the neighbours of each point, and the paths
/// between them. This class does not search for paths; callers add them.
/// </summary>
public sealed class NaviGrid
{
    /// <summary>Version of the data that <see cref="Save"/> writes. Version 0 did not contain the lengths of the paths.</summary>
    const int VERSION = 1;

    /// <summary>The lowest x and y of the map cells that this grid covers.</summary>
    public Int2 min;

    /// <summary>Number of cells that this grid covers in each direction.</summary>
    public Int2 size;

    /// <summary>The points that paths lead through. Like the neighbours and the paths, this is null until the first one is added.</summary>
    public List<NaviPoint>? naviPoints;

    /// <summary>For each point, the indices of its neighbours.</summary>
    public List<List<int>>? naviNeighbours;

    /// <summary>The paths between points, by the key of <see cref="ComposeNaviPathKey"/>.</summary>
    public Dictionary<int, NaviPath>? naviPaths;

    public NaviGrid() { }

    public NaviGrid(Int2 p, Int2 s)
    {
        min = p;
        size = s;
    }

    // Local coordinates and indices belong to cells within the rectangle, world coordinates to cells of the whole map.

    public Int2 GetLocalCoord(int idx) => new(idx % size.X, idx / size.X);

    /// <summary>Returns the index of a cell within the rectangle, or -1 outside of it.</summary>
    public int GetLocalIndex(Int2 coord) => (uint)coord.X < (uint)size.X && (uint)coord.Y < (uint)size.Y ? coord.X + coord.Y * size.X : -1;

    public Int2 GetWorldCoord(int idx) => min + GetLocalCoord(idx);
    public int WorldToLocalIndex(Int2 wcoord) => GetLocalIndex(wcoord - min);

    public void AddNaviPoint(Int2 wcoord)
    {
        (naviPoints ??= new(128)).Add(new() { index = WorldToLocalIndex(wcoord) });
        naviNeighbours?.Add(new(4));
    }

    /// <summary>
    /// Removes a point and its list of neighbours. The indices of all later points change, but the stored neighbours and paths still
    /// contain the old ones.
    /// </summary>
    public void RemoveNaviPoint(int index)
    {
        naviPoints?.RemoveAt(index);
        naviNeighbours?.RemoveAt(index);
    }

    public void MoveNaviPoint(int index, Int2 wcoord)
    {
        if (naviPoints is not { } points || (uint)index >= (uint)points.Count) return;
        points[index] = points[index] with { index = WorldToLocalIndex(wcoord) };
    }

    /// <summary>
    /// Returns the key of the path between two points, which is the same for both directions. The indices have to be below 65,536.
    /// </summary>
    public static int ComposeNaviPathKey(int from, int to) => Math.Min(from, to) << 16 | Math.Max(from, to) & 0xFFFF;

    public static void DecomposeNaviPathKey(int key, out int lower, out int higher)
    {
        lower = key >> 16;
        higher = key & 0xFFFF;
    }

    /// <summary>Returns the path from one point to another, or null when none is stored.</summary>
    public NaviPath? GetNaviPath(int from, int to)
    {
        if (naviPaths?.GetValueOrDefault(ComposeNaviPathKey(from, to)) is not { } path) return null;
        // Paths are stored in the direction from the lower index to the higher. Reverse the path for the other direction.
        if (from <= to) return path;
        return new() { pathLength = path.pathLength, pathNodes = [.. Enumerable.Reverse(path.pathNodes)] };
    }

    /// <summary>
    /// Writes all data to a new array, and returns the number of bytes that were written. The rest of the array is not used.
    /// </summary>
    public int Serialize(out byte[] data)
    {
        using MemoryStream stream = new();
        Save(new(stream));
        data = stream.GetBuffer();
        return (int)stream.Position;
    }

    public void Deserialize(byte[] data) => Load(new FastBinaryReader(data, data.Length));

    /// <summary>Writes all data.</summary>
    public void Save(BinaryWriter bw)
    {
        foreach (var value in (ReadOnlySpan<int>)[VERSION, min.X, min.Y, size.X, size.Y, naviPoints?.Count ?? 0]) bw.Write(value);
        foreach (var point in naviPoints ?? []) bw.Write(point.data);
        bw.Write(naviNeighbours?.Count ?? 0);
        foreach (var neighbours in naviNeighbours ?? []) Write(neighbours);
        bw.Write(naviPaths?.Count ?? 0);
        foreach (var (key, path) in naviPaths ?? [])
        {
            bw.Write(key);
            bw.Write(path.pathLength);
            Write(path.pathNodes);
        }

        void Write(List<int> numbers)
        {
            bw.Write(numbers.Count);
            foreach (var number in numbers) bw.Write(number);
        }
    }

    /// <summary>Reads all data, and replaces what was there before.</summary>
    public void Load(BinaryReader br)
    {
        var version = br.ReadInt32();
        min = new(br.ReadInt32(), br.ReadInt32());
        size = new(br.ReadInt32(), br.ReadInt32());
        naviPoints = null;
        naviNeighbours = null;
        naviPaths = null;
        if (ReadNumbers() is { Count: > 0 } points) naviPoints = [.. points.Select(static data => new NaviPoint { data = data })];
        for (var remaining = ReadCount(); remaining > 0; remaining--) (naviNeighbours ??= []).Add(ReadNumbers());
        var hasPathLengths = version > 0;
        for (var remaining = ReadCount(); remaining > 0; remaining--)
        {
            var key = br.ReadInt32();
            naviPaths ??= [];
            var pathLength = hasPathLengths ? br.ReadSingle() : 0f;
            naviPaths.Add(key, new() { pathLength = pathLength, pathNodes = ReadNumbers() });
        }

        int ReadCount()
        {
            var count = br.ReadInt32();
            if (count < 0) throw new InvalidDataException("The data of the navigation grid is damaged: a list has a negative length.");
            return count;
        }

        // Add the numbers one by one instead of allocating the list for its stored length. If that length is wrong, reading fails at the
        // end of the file before much memory is used.
        List<int> ReadNumbers()
        {
            List<int> numbers = [];
            for (var remaining = ReadCount(); remaining > 0; remaining--) numbers.Add(br.ReadInt32());
            return numbers;
        }
    }
}
