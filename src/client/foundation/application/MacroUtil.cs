namespace Trelm.Foundation;

/// <summary>Properties of this build, for the scripts.</summary>
[Exposed]
public static class MacroUtil
{
    /// <summary>Returns true when the buttons for game masters are shown.</summary>
    public static bool GMBtnActive() => false;

    public static bool IsDebugBuild() => App.IsDebugBuild;
    public static bool IsProfilingBuild() => false;
}
