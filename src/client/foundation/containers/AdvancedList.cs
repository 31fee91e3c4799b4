namespace Trelm.Foundation;

/// <summary>A list whose items store their own index, so that finding an item needs no search.</summary>
/// <remarks>
/// Inside a loop over the list, remove items with <see cref="RemoveDelay"/>, which leaves empty slots. After the loop,
/// <see cref="FinishRemoveDelay"/> closes these gaps.
/// </remarks>
public abstract class AdvancedList<T> where T : class
{
    const int MinCapacity = 4;

    /// <summary>
    /// The internal array. Only the slots below <see cref="size"/> are in use. A delayed removal leaves null in its slot.
    /// </summary>
    public T?[] buffer;
    public int size;

    protected AdvancedList() : this(MinCapacity) { }
    protected AdvancedList(int capacity) => buffer = new T?[Math.Max(capacity, MinCapacity)];

    /// <summary>Stores an index in the item.</summary>
    protected abstract void SetItemIndex(T item, int idx);

    /// <summary>Reads the index that the item stores.</summary>
    protected abstract int GetItemIndex(T item);

    /// <summary>
    /// Stores the current index in each item from <paramref name="start"/> up to, but not including, <paramref name="end"/>.
    /// </summary>
    protected virtual void SyncItemIndexRange(int start, int end)
    {
        for (var i = start; i < end; i++)
            if (buffer[i] is { } item) SetItemIndex(item, i);
    }

    public int Count => size;

    /// <summary>The item at an index. Setting it also stores the index in the new item.</summary>
    public T? this[int index]
    {
        get => buffer[index];
        set
        {
            buffer[index] = value;
            if (value is not null) SetItemIndex(value, index);
        }
    }

    /// <summary>Enlarges the internal array to at least <paramref name="min"/> slots, and at least to twice its length.</summary>
    public void EnsureCapacity(int min)
    {
        var grown = new T?[Math.Max(buffer.Length * 2, min)];
        Array.Copy(buffer, grown, size);
        buffer = grown;
    }

    public void Add(T item)
    {
        if (size == buffer.Length) EnsureCapacity(size + 1);
        SetItemIndex(item, size);
        buffer[size++] = item;
    }

    /// <summary>Inserts an item at the index, or appends it if the index is outside the list.</summary>
    public void Insert(int index, T item)
    {
        if ((uint)index >= (uint)size)
        {
            Add(item);
            return;
        }
        if (size == buffer.Length) EnsureCapacity(size + 1);
        Array.Copy(buffer, index, buffer, index + 1, size - index);
        buffer[index] = item;
        size++;
        SyncItemIndexRange(index, size);
    }

    /// <summary>
    /// Returns the index of an item, or -1 if it is not in the list. For null, returns the index of the first empty slot.
    /// </summary>
    public int IndexOf(T? item)
    {
        if (item is null) return Array.IndexOf(buffer, null, 0, size);
        var index = GetItemIndex(item);
        if ((uint)index >= (uint)size) return -1;
        var itemAtIndex = buffer[index];
        return itemAtIndex is not null && itemAtIndex.Equals(item) ? index : -1;
    }

    /// <summary>Returns true when an item is in the list, even if the index that the item stores is wrong.</summary>
    public bool Contains(T? item)
    {
        if (IndexOf(item) >= 0) return true;
        return item is not null && Array.IndexOf(buffer, item, 0, size) >= 0;
    }

    public bool Remove(T? item) => RemoveAt(IndexOf(item));

    /// <summary>Removes the item at an index and moves the following ones down. Returns false if the index is outside the list.</summary>
    public bool RemoveAt(int index)
    {
        if ((uint)index >= (uint)size) return false;
        size--;
        if (index < size)
        {
            Array.Copy(buffer, index + 1, buffer, index, size - index);
            SyncItemIndexRange(index, size);
        }
        buffer[size] = null;
        return true;
    }

    /// <summary>Removes all matching items and returns their number. The others keep their order.</summary>
    public int RemoveAll(Predicate<T?>? match)
    {
        if (match is null) return 0;
        var keptCount = 0;
        for (var i = 0; i < size; i++)
        {
            if (match(buffer[i])) continue;
            MoveItem(i, keptCount);
            keptCount++;
        }
        return RemoveFrom(keptCount);
    }

    /// <summary>Empties the slot of an item without moving the others, so that a loop over the list can continue.</summary>
    public bool RemoveDelay(T? item)
    {
        var index = IndexOf(item);
        if (index < 0) return false;
        buffer[index] = null;
        return true;
    }

    /// <summary>Closes the gaps that <see cref="RemoveDelay"/> has left, and returns their number.</summary>
    public int FinishRemoveDelay()
    {
        var keptCount = 0;
        for (var i = 0; i < size; i++)
        {
            if (buffer[i] is null) continue;
            MoveItem(i, keptCount);
            keptCount++;
        }
        return RemoveFrom(keptCount);
    }

    /// <summary>Removes and returns the last item, or returns null if the list is empty.</summary>
    public T? Pop()
    {
        if (size == 0) return null;
        size--;
        var item = buffer[size];
        buffer[size] = null;
        return item;
    }

    public void Clear()
    {
        Array.Clear(buffer, 0, size);
        size = 0;
    }

    public void Sort(Comparison<T?> comparer)
    {
        buffer.AsSpan(0, size).Sort(comparer);
        SyncItemIndexRange(0, size);
    }

    public Enumerator GetEnumerator() => new(this);

    /// <summary>Moves an item to a lower index, where it replaces the old content.</summary>
    void MoveItem(int from, int to)
    {
        if (from == to) return;
        var item = buffer[from];
        buffer[to] = item;
        if (item is not null) SetItemIndex(item, to);
    }

    /// <summary>Cuts off the end of the list from an index on, and returns the number of slots that were cut off.</summary>
    int RemoveFrom(int index)
    {
        var removedCount = size - index;
        Array.Clear(buffer, index, removedCount);
        size = index;
        return removedCount;
    }

    /// <summary>Goes through all slots of the list, including empty ones. Items that are added during the loop are included.</summary>
    public struct Enumerator(AdvancedList<T> list)
    {
        int index = -1;

        public readonly T? Current => list.buffer[index];
        public bool MoveNext() => ++index < list.size;
    }
}
