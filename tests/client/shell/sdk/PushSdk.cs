using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>Replaces the push SDK of a phone, and stores all calls.</summary>
sealed class PushSdk : IPushSdk
{
    public readonly List<string> Calls = [];

    /// <summary>Ids of the local notifications that the client has scheduled.</summary>
    public readonly List<int> Ids = [];

    /// <summary>Makes the client use a new instance, and returns it.</summary>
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
