namespace Trelm.Foundation;

/// <summary>
/// A sorted list of keys and their values, stored in two parallel linked lists. The comparison that defines the order is passed to
/// <see cref="Add"/>.
/// </summary>
public sealed class SortedListT<K, V>
{
    /// <summary>A copy of the keys in an array, because a binary search is not possible in a linked list.</summary>
    K[] keyCache;

    public SortedListT(int capacity)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(capacity, 1);
        Keys = new(capacity);
        Values = new(capacity);
        keyCache = new K[capacity];
    }

    public ListT<K> Keys { get; }
    public ListT<V> Values { get; }
    public int Count => Keys.Count;

    /// <summary>Inserts a key and its value at the position that keeps the list sorted.</summary>
    public void Add(K key, V value, Comparison<K> comparer)
    {
        if (keyCache.Length < Count)
        {
            // Choose a multiple of the old length that is greater than Count, so that the array does not grow with every key.
            var growthFactor = Count / keyCache.Length + 1;
            keyCache = new K[keyCache.Length * growthFactor];
        }
        // Copy the keys from the linked list to the array, because only an array allows a binary search.
        var keyCount = 0;
        for (var node = Keys.Head; node is not null; node = node.next) keyCache[keyCount++] = node.value;
        MathUtils.BinarySearch(keyCache, 0, keyCount, key, comparer, out var index);
        Keys.Insert(index, key);
        Values.Insert(index, value);
    }

    /// <summary>Removes the first pair with this key.</summary>
    public void RemoveKey(K key) => Values.RemoveAt(Keys.Remove(key));

    /// <summary>Removes the first pair with this value.</summary>
    public void Remove(V value) => Keys.RemoveAt(Values.Remove(value));

    public void Clear()
    {
        Keys.Clear();
        Values.Clear();
    }
}
