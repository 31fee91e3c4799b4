namespace Trelm.Foundation;

/// <summary>Names and paths that the build tools need.</summary>
public static class Utility
{
    public static string? GetPlatformName() => GameConst.GetPlatformName();

    /// <summary>
    /// Returns the path of the folder "BuildTool", which is in the third folder above the data folder. The path is written with
    /// backslashes. Returns an empty text if the data folder is not deep enough.
    /// </summary>
    public static string GetBuildToolPath()
    {
        var secondFolderAbove = Directory.GetParent(App.DataPath)?.Parent;
        if (secondFolderAbove is null) return "";
        var path = $"{secondFolderAbove.Parent?.FullName}/BuildTool";
        return path.Replace('/', '\\');
    }
}
