namespace Trelm.Foundation;

/// <summary>Stands in for the maker's event service, which can't be reached from here: one JSON array a line in a local file.</summary>
public sealed class EventLogFile : IEventLog
{
    bool failed;

    static string FilePath => Path.Combine(App.PersistentDataPath, "events.log");

    public void Report(string name, params ReadOnlySpan<string> texts)
    {
        try
        {
            Directory.CreateDirectory(App.PersistentDataPath);
            File.AppendAllText(FilePath, Json.Write<string[]>([name, .. texts]) + "\n");
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // a warning, as errors are reported themselves
            if (!failed) Log.Warning($"Events can't be written to {FilePath}: {exception.Message}");
            failed = true;
        }
    }
}
