namespace Trelm.Foundation;

/// <summary>Names and places that the build tools ask for.</summary>
public static class Utility
{
    public static string? GetPlatformName() => GameConst.GetPlatformName();

    /// <summary>The tools' folder three levels above the data, written with backslashes; empty where there is no such place.</summary>
    public static string GetBuildToolPath()
    {
        if (Directory.GetParent(App.DataPath)?.Parent is not { } above) return "";
        return $"{above.Parent?.FullName}/BuildTool".Replace('/', '\\');
    }
}
