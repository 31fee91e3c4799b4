using System.Text;

namespace Trelm.Content;

/// <summary>Measures when things happen: the game and its scripts record named times, and can write them to the log.</summary>
public static class TimeTracker
{
    public static readonly Dictionary<string, TrackRecord> records = [];

    /// <summary>Records the current time with a text. Times with the same tag are listed together.</summary>
    [Exposed]
    public static void Stamp(string? log, string tag)
    {
        if (!records.TryGetValue(tag, out var trackRecord))
        {
            trackRecord = new TrackRecord { tag = tag };
            records.Add(tag, trackRecord);
        }
        trackRecord.record.Enqueue(new(log ?? "", Clock.RealTime));
    }

    /// <summary>Writes all recorded times to the log, grouped by their tags.</summary>
    [Exposed]
    public static void DumpLog()
    {
        var text = new StringBuilder();
        foreach (var trackRecord in records.Values)
        {
            text.AppendLine(trackRecord.tag);
            foreach (var stamp in trackRecord.record) text.AppendLine(stamp.ToString());
            text.AppendLine("---------");
        }
        Log.Info(text.ToString());
    }
}
