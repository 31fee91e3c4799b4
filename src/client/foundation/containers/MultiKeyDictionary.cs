namespace Trelm.Foundation;

/// <summary>
/// A dictionary with two keys, made of nested dictionaries. Reading an unknown first key adds an empty inner dictionary for it.
/// </summary>
public sealed class MultiKeyDictionary<K1, K2, V> where K1 : notnull where K2 : notnull
{
    readonly Dictionary<K1, Dictionary<K2, V>> inner = [];

    /// <summary>The inner dictionary for the first key. It is created if it does not exist yet.</summary>
    public Dictionary<K2, V> this[K1 key]
    {
        get
        {
            if (inner.TryGetValue(key, out var values)) return values;
            values = [];
            inner.Add(key, values);
            return values;
        }
    }

    public bool ContainsKey(K1 key1, K2 key2) => inner.TryGetValue(key1, out var values) && values.ContainsKey(key2);
}
