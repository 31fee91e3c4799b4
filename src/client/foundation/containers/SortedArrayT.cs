namespace Trelm.Foundation;

/// <summary>A list of keys and their values, sorted by key in ascending order. The two parallel arrays can be read directly.</summary>
/// <remarks>
/// The order of equal keys does not follow the order in which they were added. It depends on where the binary search stops, but is always
/// the same for the same calls.
/// </remarks>
public sealed class SortedArrayT<K, V>
{
    readonly Comparison<K> comparer;
    K[] keys;
    V[] values;
    int count;

    public SortedArrayT(Comparison<K> comparer, int capacity)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(capacity, 1);
        this.comparer = comparer;
        keys = new K[capacity];
        values = new V[capacity];
    }

    public int Count => count;

    /// <summary>The internal array. Only the first <see cref="Count"/> entries are valid.</summary>
    public K[] Keys => keys;

    /// <inheritdoc cref="Keys"/>
    public V[] Values => values;

    /// <summary>The value at the index, or the default value if the index is outside the list.</summary>
    public V? this[int index] => (uint)index < (uint)count ? values[index] : default;

    /// <summary>Inserts a key and its value at the position that keeps the keys sorted.</summary>
    public void Add(K key, V value)
    {
        if (count == keys.Length)
        {
            Array.Resize(ref keys, count * 2);
            Array.Resize(ref values, count * 2);
        }
        MathUtils.BinarySearch(keys, 0, count, key, comparer, out var index);
        if (index < count)
        {
            keys.AsSpan(index, count - index).CopyTo(keys.AsSpan(index + 1));
            values.AsSpan(index, count - index).CopyTo(values.AsSpan(index + 1));
        }
        keys[index] = key;
        values[index] = value;
        count++;
    }

    public void RemoveAt(int index)
    {
        if ((uint)index >= (uint)count) return;
        count--;
        Array.Copy(keys, index + 1, keys, index, count - index);
        Array.Copy(values, index + 1, values, index, count - index);
    }

    public void Remove(K key)
    {
        if (MathUtils.BinarySearch(keys, 0, count, key, comparer, out var index)) RemoveAt(index);
    }

    public bool Contains(K key) => MathUtils.BinarySearch(keys, 0, count, key, comparer, out _);

    /// <summary>Removes all entries. The arrays keep their length, and their old content until it is overwritten.</summary>
    public void Clear() => count = 0;
}
