namespace Trelm.Shell;

/// <summary>Notifications of the device: they reach the player while the game is away.</summary>
public interface IPushSdk
{
    static IPushSdk Current { get; set; } = new LocalPushStandIn();

    static IPushSdk() => App.RunEnded += static () => Current = new LocalPushStandIn();

    /// <param name="receiver">Name of the scene object that hears of opened notifications.</param>
    void Init(string receiver);
    void SetDebug(bool isOn);

    /// <param name="delay">In seconds.</param>
    void AddLocalNotification(int builderId, string content, string title, int id, int delay, string extras);

    /// <summary>Takes back those that have not been shown yet.</summary>
    void ClearLocalNotifications();

    /// <summary>Takes away those that are shown.</summary>
    void ClearAllNotifications();

    /// <summary>What the push service calls this device; empty until it is known.</summary>
    string GetRegistrationId();
}
