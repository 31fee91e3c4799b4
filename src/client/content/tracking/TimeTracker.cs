using System.Text;

namespace Trelm.Content;

/// <summary>Stores named time stamps from the game and its scripts, and writes them to the log.</summary>
public static class TimeTracker
{
    public static readonly Dictionary<string, TrackRecord> records = [];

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
