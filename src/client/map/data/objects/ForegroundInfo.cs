namespace Trelm.Map;

/// <summary>The kinds of decorations on a map, by their ids.</summary>
public class ForegroundInfo<T> : ISerialised where T : ForegroundObject
{
    /// <summary>The entries as a list, which is how assets store them.</summary>
    [Serialised] List<T> m_values = [];

    public Dictionary<int, T> foregrounds { get; } = [];

    public int count => foregrounds.Count;

    public bool Contains(int id) => foregrounds.ContainsKey(id);
    public void AddForegroundObject(T entry) => foregrounds.Add(entry.ID, entry);
    public void Clear() => foregrounds.Clear();
    public T? GetForegroundObject(int id) => foregrounds.GetValueOrDefault(id);

    public void BeforeCopy() => m_values = [.. foregrounds.Values];

    public void AfterCopy()
    {
        foregrounds.Clear();
        foreach (var entry in m_values) AddForegroundObject(entry);
        m_values = [];
    }
}
