namespace Trelm.Shell;

/// <summary>Callbacks for events of the running game.</summary>
public static class GameEvent
{
    /// <summary>
    /// Called when a restart has cleared the old game, before the new one starts. There is one callback; setting replaces it.
    /// </summary>
    public static Action? OnGameRestart;
}
