namespace Trelm.Foundation;

/// <summary>A queue of texts that counts repeats in place of queueing them.</summary>
sealed class CountedTexts
{
    readonly Queue<string> queue = [];
    readonly Dictionary<string, uint> repeats = [];

    public int Count => queue.Count;

    /// <summary>From the oldest on.</summary>
    public IEnumerable<string> Texts => queue;

    /// <summary>Null when empty.</summary>
    public string? Oldest => queue.TryPeek(out var text) ? text : null;

    /// <summary>Counts a text that is there already; false where it is not.</summary>
    public bool Repeat(string text)
    {
        if (!repeats.TryGetValue(text, out var count)) return false;
        repeats[text] = count + 1;
        return true;
    }

    public void Add(string text)
    {
        repeats.Add(text, 0);
        queue.Enqueue(text);
    }

    public void DropOldest()
    {
        if (queue.TryDequeue(out var text)) repeats.Remove(text);
    }

    public void Clear()
    {
        queue.Clear();
        repeats.Clear();
    }

    /// <summary>The text, with the number of its repeats before it if there are any.</summary>
    public string Show(string text) => repeats.TryGetValue(text, out var count) && count > 0 ? $"({count}){text}" : text;
}
