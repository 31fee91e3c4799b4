namespace Trelm.Shell;

/// <summary>Moments of the running game that others may hook into.</summary>
public static class GameEvent
{
    /// <summary>The first half of a restart is done. One hook at a time: setting replaces it.</summary>
    public static Action? OnGameRestart;
}
