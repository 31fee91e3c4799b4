namespace Trelm.Foundation;

/// <summary>A dictionary in the order of its entries that templates can hold, as two parallel arrays.</summary>
public class SerializableDictionary<K, V> : OrderedDictionary<K, V>, ISerialised where K : notnull
{
    [Serialised] K[]? _keys;
    [Serialised] V[]? _values;

    public void BeforeCopy()
    {
        _keys = Count > 0 ? [.. Keys] : null;
        _values = Count > 0 ? [.. Values] : null;
    }

    /// <summary>A key without a value gets the default one.</summary>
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
