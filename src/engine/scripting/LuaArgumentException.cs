namespace Trelm.Engine;

/// <summary>A script passed a value that does not fit; the wrapper of the called member adds its name.</summary>
sealed class LuaArgumentException(int index, string expected, string got) : Exception($"{expected} expected, got {got}")
{
    public int Index { get; } = index;
}
