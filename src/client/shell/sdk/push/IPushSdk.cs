namespace Trelm.Shell;

/// <summary>A device's notifications, which reach the player while the game is closed or in the background.</summary>
public interface IPushSdk
{
    static IPushSdk Current { get; set; } = new LocalPushStandIn();

    static IPushSdk() => App.RunEnded += static () => Current = new LocalPushStandIn();

    /// <param name="receiver">Name of the scene object that is notified when the player opens a notification.</param>
    void Init(string receiver);
    void SetDebug(bool isOn);

    /// <summary>Schedules a notification that the device itself shows after a delay.</summary>
    /// <param name="delay">Delay in seconds.</param>
    void AddLocalNotification(int builderId, string content, string title, int id, int delay, string extras);

    /// <summary>Cancels the local notifications that have not been shown yet.</summary>
    void ClearLocalNotifications();

    /// <summary>Removes the notifications that are currently shown.</summary>
    void ClearAllNotifications();

    /// <summary>Returns the id of this device in the push service, or an empty text until it is known.</summary>
    string GetRegistrationId();
}
