using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>Starts the push notifications, and removes old reminders because the player is in the game now.</summary>
public sealed class KelpoGameObject : Component
{
    protected override void OnStarted()
    {
        DebugUtil.LogI("KelpoGameObject Start");
        IPushSdk.Current.SetDebug(false);
        IPushSdk.Current.Init(Object.Name);
        LuaAssistantPushUtil.ClearAllLocalNotification();
        LuaAssistantPushUtil.ClearAllDisplayNotification();
    }

    /// <summary>
    /// Called when the player has opened a notification. There is nothing to do, because this has already started the game.
    /// </summary>
    public void OnOpenNotification(string jsonStr) { }
}
