using System.Text;

namespace Trelm.Content;

/// <summary>Stores named time stamps from the game and its scripts, and writes them to the log.</summary>
public static class TimeTracker
{
    public static readonly Dictionary<string, TrackRecord> records = [];

    [Exposed]
    public static void Stamp(string? log, string tag)
    {
        if (!records.TryGetValue(tag, out var found)) records.Add(tag, found = new TrackRecord { tag = tag });
        found.record.Enqueue(new(log ?? "", Clock.RealTime));
    }

    [Exposed]
    public static void DumpLog()
    {
        var text = new StringBuilder();
        foreach (var each in records.Values)
        {
            text.AppendLine(each.tag);
            foreach (var stamp in each.record) text.AppendLine(stamp.ToString());
            text.AppendLine("---------");
        }
        Log.Info(text.ToString());
    }
}
