namespace Trelm.Scripts;

/// <summary>Tells scripts on which platform and in which kind of build they run.</summary>
[Exposed]
public static class LuaPlatformUtil
{
    public static int GetCurPlatform() => 1;
    public static bool IsDebug() => false;
}
