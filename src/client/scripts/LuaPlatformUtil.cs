namespace Trelm.Scripts;

/// <summary>What the scripts ask about the build they run in.</summary>
[Exposed]
public static class LuaPlatformUtil
{
    public static int GetCurPlatform() => 1;
    public static bool IsDebug() => false;
}
