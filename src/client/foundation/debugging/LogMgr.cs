namespace Trelm.Foundation;

/// <summary>Writes errors that only developers need, if <see cref="DebugSettings.isLogoutDebugInfo"/> is set.</summary>
public sealed class LogMgr
{
    public static LogMgr Instance => field ??= new();

    public void LogError(string text)
    {
        if (DebugSettings.Current.isLogoutDebugInfo) DebugUtil.LogE(text);
    }
}
