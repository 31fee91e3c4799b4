namespace Trelm.Engine;

/// <summary>A script passed a value that does not fit; the wrapper of the called member adds its name.</summary>
sealed class LuaArgumentException(int index, string expected, string got) : Exception($"{expected} expected, got {got}")
{
    public int Index { get; } = index;

    /// <summary>The same for a table that has the wrong value in it.</summary>
    public LuaArgumentException Inside(int table, string where) => new(table, expected, $"{got} {where}");
}
