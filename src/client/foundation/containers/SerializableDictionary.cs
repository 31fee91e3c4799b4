namespace Trelm.Foundation;

/// <summary>
/// A dictionary that keeps the order of its entries. Templates store it as two arrays, one for the keys and one for the values.
/// </summary>
public class SerializableDictionary<K, V> : OrderedDictionary<K, V>, ISerialised where K : notnull
{
    [Serialised] K[]? _keys;
    [Serialised] V[]? _values;

    /// <summary>Writes the entries to the two arrays, which are copied and stored together with the object.</summary>
    public void BeforeCopy()
    {
        _keys = Count > 0 ? [.. Keys] : null;
        _values = Count > 0 ? [.. Values] : null;
    }

    /// <summary>Restores the entries from the two arrays. A key without a value gets the default value.</summary>
    public void AfterCopy()
    {
        if (_keys is not null && _values is not null)
        {
            Clear();
            for (var i = 0; i < _keys.Length; i++) this[_keys[i]] = i < _values.Length ? _values[i] : default!;
        }
        _keys = null;
        _values = null;
    }
}
