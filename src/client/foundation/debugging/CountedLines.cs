namespace Trelm.Foundation;

/// <summary>A queue of log lines that counts repeats in place of queueing them.</summary>
sealed class CountedLines
{
    readonly Queue<LogLine> queue = [];
    readonly Dictionary<LogLine, uint> repeats = [];

    public int Count => queue.Count;

    /// <summary>From the oldest on.</summary>
    public IEnumerable<LogLine> Lines => queue;

    /// <summary>Null when empty.</summary>
    public LogLine? Oldest => queue.TryPeek(out var line) ? line : null;

    /// <summary>Counts a line that is there already; false where it is not.</summary>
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

    /// <summary>The line, with the number of its repeats before it if there are any.</summary>
    public LogLine Show(LogLine line) => repeats.TryGetValue(line, out var count) && count > 0 ? line with { Text = $"({count}){line.Text}" } : line;
}
