namespace Trelm.Engine;

/// <summary>
/// Thrown when a script passes a value of the wrong type. <see cref="LuaErrors"/> adds the names of the member and its parameter.
/// </summary>
sealed class LuaArgumentException(int index, string expected, string got) : Exception($"{expected} expected, got {got}")
{
    /// <summary>Position of the wrong argument, starting at 1.</summary>
    public int Index { get; } = index;

    /// <summary>
    /// Returns the error for the whole argument when the wrong value is inside a table. <paramref name="table"/> is the index of this table
    /// among the arguments, and <paramref name="where"/> describes the place in it.
    /// </summary>
    public LuaArgumentException Inside(int table, string where) => new(table, expected, $"{got} {where}");
}
