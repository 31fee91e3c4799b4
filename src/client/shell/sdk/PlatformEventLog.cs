using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>Sends the events of the client through the platform's library.</summary>
sealed class PlatformEventLog : IEventLog
{
    public void Report(string name, params ReadOnlySpan<string> texts) => MovrinSDKUtil.OVKReportToMovrin(name, texts.ToArray());
}
