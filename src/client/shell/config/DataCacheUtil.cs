using System.Text.RegularExpressions;

namespace Trelm.Shell;

/// <summary>The configuration cache as scripts and battle code use it.</summary>
public static class DataCacheUtil
{
    public static void OnRestartGame() { }
    public static void OnChangeMap() { }
    internal static Regex? TryGetNameUniCodeRegex() => null;
}
