namespace Trelm.Battle;

/// <summary>
/// Lists with which scripts pass many values to the client: they clear a list, add the values one by one, and then call a method that takes
/// the list. There are several lists of each type, selected by an index. Calls with an unknown index do nothing.
/// </summary>
public static partial class DataCacheUtil
{
    public static void ClearListInt(int i) => GetListInt(i)?.Clear();
    public static void AddListIntVal(int i, int value) => GetListInt(i)?.Add(value);
    public static List<int>? GetListInt(int i) => At(Cache.listInt, i);

    public static void ClearListUint(int i) => GetListUint(i)?.Clear();
    public static void AddListUintVal(int i, uint value) => GetListUint(i)?.Add(value);
    public static List<uint>? GetListUint(int i) => At(Cache.listUint, i);

    public static void ClearListFloat(int i) => GetListFloat(i)?.Clear();
    public static void AddListFloatVal(int i, float value) => GetListFloat(i)?.Add(value);
    public static List<float>? GetListFloat(int i) => At(Cache.listFloat, i);

    public static void ClearListVec2Int(int i) => GetListVec2Int(i)?.Clear();
    public static void AddListVec2IntVal(int i, int x, int y) => GetListVec2Int(i)?.Add(new(x, y));
    public static List<Int2>? GetListVec2Int(int i) => At(Cache.listVec2Int, i);

    static List<T>? At<T>(List<T>[] lists, int i) => (uint)i < lists.Length ? lists[i] : null;
}
