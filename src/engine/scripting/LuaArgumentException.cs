namespace Trelm.Engine;

/// <summary>
/// Thrown when a script passes a value of the wrong type. <see cref="LuaErrors"/> adds the names of the member and its parameter.
/// </summary>
sealed class LuaArgumentException(int index, string expected, string got) : Exception($"{expected} expected, got {got}")
{
    /// <summary>Position of the wrong argument, starting at 1.</summary>
    public int Index { get; } = index;

    /// <summary>
    /// Returns this error for the argument at index <paramref name="table"/>: a table that contains the wrong value at the place described
    /// by <paramref name="where"/>.
    /// </summary>
    public LuaArgumentException Inside(int table, string where) => new(table, expected, $"{got} {where}");
}
