namespace Trelm.Shell;

/// <summary>Notifications that reach the player while the game is away.</summary>
public static class LuaAssistantPushUtil
{
    public static void ClearAllLocalNotification() { }
    public static void ClearAllDisplayNotification() { }
}
