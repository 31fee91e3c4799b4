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
        var secondFolderAbove = Directory.GetParent(App.DataPath)?.Parent;
        if (secondFolderAbove is null) return "";
        var path = $"{secondFolderAbove.Parent?.FullName}/BuildTool";
        return path.Replace('/', '\\');
    }
}
