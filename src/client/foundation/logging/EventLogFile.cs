namespace Trelm.Foundation;

/// <summary>
/// Writes events to a local file, with one JSON array per line. It stands in for the event service of the game's maker, which this client
/// cannot reach.
/// </summary>
public sealed class EventLogFile : IEventLog
{
    bool failed;

    static string FilePath => Path.Combine(App.PersistentDataPath, "events.log");

    /// <summary>Appends an event to the file. If that fails, a warning is logged, but only the first time.</summary>
    public void Report(string name, params ReadOnlySpan<string> texts)
    {
        try
        {
            Directory.CreateDirectory(App.PersistentDataPath);
            File.AppendAllText(FilePath, Json.Write<string[]>([name, .. texts]) + "\n");
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // Log this as a warning. An error would be reported as another event, which could not be written either.
            if (!failed) Log.Warning($"Events can't be written to {FilePath}: {exception.Message}");
            failed = true;
        }
    }
}
