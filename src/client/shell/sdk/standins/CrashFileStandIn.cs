namespace Trelm.Shell;

/// <summary>Stands in for the crash-reporting SDK: what nobody has caught ends up in a file of its own.</summary>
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
