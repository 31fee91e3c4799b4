namespace Trelm.Shell;

/// <summary>Replaces the crash-reporting SDK: writes each unhandled exception to a file of its own.</summary>
sealed class CrashFileStandIn : ICrashSdk
{
    string application = "";

    public void SetDebug(bool isOn) { }
    public void Init(string applicationId) => application = applicationId;
    public void EnableExceptionHandler() => AppDomain.CurrentDomain.UnhandledException += (_, crash) => Write(crash.ExceptionObject);

    void Write(object crash)
    {
        var folder = $"{App.PersistentDataPath}/crashes";
        Directory.CreateDirectory(folder);
        File.WriteAllText($"{folder}/{DateTime.UtcNow:yyyyMMdd-HHmmss}.txt", $"{application}\n{crash}\n");
    }
}
