namespace Trelm.Foundation;

/// <summary>Switches of the build.</summary>
[Exposed]
public static class MacroUtil
{
    /// <summary>Whether the buttons of game masters are shown.</summary>
    public static bool GMBtnActive() => false;

    public static bool IsDebugBuild() => App.IsDebugBuild;
    public static bool IsProfilingBuild() => false;
}
