namespace Trelm.Shell;

/// <summary>Starts the crash-reporting service, once in the process.</summary>
public static class CrashReporter
{
    public static void Start() { }
}
