using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>Starts the push notifications: whoever plays needs no reminders, so old ones go.</summary>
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

    /// <summary>The player has opened a notification: the game is there, which is all that it asked for.</summary>
    public void OnOpenNotification(string jsonStr) { }
}
