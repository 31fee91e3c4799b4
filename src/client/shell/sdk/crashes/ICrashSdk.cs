namespace Trelm.Shell;

/// <summary>A service that reports crashes to the developers.</summary>
public interface ICrashSdk
{
    static ICrashSdk Current { get; set; } = new CrashFileStandIn();

    void SetDebug(bool isOn);
    void Init(string applicationId);

    /// <summary>Starts to report unhandled exceptions.</summary>
    void EnableExceptionHandler();
}
