namespace Trelm.Foundation;

/// <summary>Writes errors that only developers want to see, while a debug switch is on.</summary>
public sealed class LogMgr
{
    public static LogMgr Instance => field ??= new();

    public void LogError(string text)
    {
        if (DebugSettings.Current.isLogoutDebugInfo) DebugUtil.LogE(text);
    }
}
