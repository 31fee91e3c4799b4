namespace Trelm.Foundation;

/// <summary>Takes the events that the maker wants to hear of: errors, performance, steps of the start.</summary>
public interface IEventLog
{
    static IEventLog() => App.RunEnded += static () => Current = new EventLogFile();

    /// <summary>The log of this run.</summary>
    static IEventLog Current { get; set; } = new EventLogFile();

    /// <summary>The texts end up outside the program: never pass a token or a password.</summary>
    void Report(string name, params ReadOnlySpan<string> texts);
}
