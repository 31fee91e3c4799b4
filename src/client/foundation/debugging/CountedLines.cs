namespace Trelm.Foundation;

/// <summary>
/// A queue of log lines. If a line comes again while it is in the queue, its repetitions are counted instead of adding it a second time.
/// </summary>
sealed class CountedLines
{
    readonly Queue<LogLine> queue = [];
    readonly Dictionary<LogLine, uint> repeats = [];

    public int Count => queue.Count;

    /// <summary>All lines, the oldest first.</summary>
    public IEnumerable<LogLine> Lines => queue;

    /// <summary>The oldest line, or null if the queue is empty.</summary>
    public LogLine? Oldest => queue.TryPeek(out var line) ? line : null;

    /// <summary>Counts a repetition if the line is in the queue already. Returns false if it is not.</summary>
    public bool Repeat(LogLine line)
    {
        if (!repeats.TryGetValue(line, out var count)) return false;
        repeats[line] = count + 1;
        return true;
    }

    public void Add(LogLine line)
    {
        repeats.Add(line, 0);
        queue.Enqueue(line);
    }

    public void DropOldest()
    {
        if (queue.TryDequeue(out var line)) repeats.Remove(line);
    }

    public void Clear()
    {
        queue.Clear();
        repeats.Clear();
    }

    /// <summary>Returns a line as it is displayed. The number of its repetitions is put in front of the text, if there are any.</summary>
    public LogLine Show(LogLine line)
    {
        var isRepeated = repeats.TryGetValue(line, out var count) && count > 0;
        return isRepeated ? line with { Text = $"({count}){line.Text}" } : line;
    }
}
