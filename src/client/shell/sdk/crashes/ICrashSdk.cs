namespace Trelm.Shell;

/// <summary>Tells the makers of crashes.</summary>
public interface ICrashSdk
{
    static ICrashSdk Current { get; set; } = new CrashFileStandIn();

    void SetDebug(bool isOn);
    void Init(string applicationId);

    /// <summary>From now on, what nobody has caught is reported.</summary>
    void EnableExceptionHandler();
}
