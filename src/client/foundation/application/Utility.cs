namespace Trelm.Foundation;

/// <summary>Names and paths that the build tools need.</summary>
public static class Utility
{
    public static string? GetPlatformName() => GameConst.GetPlatformName();

    /// <summary>
    /// Returns the folder of the build tools, three levels above the data folder and written with backslashes. Returns an empty text if
    /// there are not enough folders above.
    /// </summary>
    public static string GetBuildToolPath()
    {
        if (Directory.GetParent(App.DataPath)?.Parent is not { } above) return "";
        return $"{above.Parent?.FullName}/BuildTool".Replace('/', '\\');
    }
}
