namespace Trelm.Shell;

/// <summary>Starts the crash-reporting service, once per process.</summary>
public static class CrashReporter
{
    static bool isStarted;

    /// <summary>Starts the service. Further calls do nothing.</summary>
    public static void Start()
    {
        if (isStarted) return;
        isStarted = true;
        ICrashSdk.Current.SetDebug(App.IsDebugBuild);
        ICrashSdk.Current.Init(ServiceSettings.Current.CrashReportingId);
        ICrashSdk.Current.EnableExceptionHandler();
    }
}
