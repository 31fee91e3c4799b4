namespace Trelm.Foundation;

/// <summary>Receives the events that the maker of the game wants to know about: errors, performance, and the steps of the start.</summary>
public interface IEventLog
{
    static IEventLog() => App.RunEnded += static () => Current = new EventLogFile();

    /// <summary>The event log that is in use.</summary>
    static IEventLog Current { get; set; } = new EventLogFile();

    /// <summary>Reports an event. The texts leave the program, so never pass a token or a password.</summary>
    void Report(string name, params ReadOnlySpan<string> texts);
}
