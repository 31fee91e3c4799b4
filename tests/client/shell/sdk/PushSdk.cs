using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>The notifications of a phone that notes what it is asked for.</summary>
sealed class PushSdk : IPushSdk
{
    public readonly List<string> Calls = [];
    public readonly List<int> Ids = [];

    public static PushSdk Install()
    {
        PushSdk device = new();
        IPushSdk.Current = device;
        return device;
    }

    public void Init(string receiver) => Calls.Add("init " + receiver);
    public void SetDebug(bool isOn) => Calls.Add("debug " + isOn);

    public void AddLocalNotification(int builderId, string content, string title, int id, int delay, string extras)
    {
        Calls.Add($"{title}: {content} in {delay}");
        Ids.Add(id);
    }

    public void ClearLocalNotifications() => Calls.Add("clear waiting");
    public void ClearAllNotifications() => Calls.Add("clear shown");
    public string GetRegistrationId() => "";
}
