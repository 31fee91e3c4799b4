namespace Trelm.Foundation;

/// <summary>A list whose items remember their own index, so that finding one needs no search.</summary>
/// <remarks>While it is walked, remove with <see cref="RemoveDelay"/>; <see cref="FinishRemoveDelay"/> closes the holes.</remarks>
public abstract class AdvancedList<T> where T : class
{
    const int MinCapacity = 4;

    /// <summary>The slots; those below <see cref="size"/> are in use, a slot emptied by a delayed removal is null.</summary>
    public T?[] buffer;
    public int size;

    protected AdvancedList() : this(MinCapacity) { }
    protected AdvancedList(int capacity) => buffer = new T?[Math.Max(capacity, MinCapacity)];

    /// <summary>Stores an index in the item.</summary>
    protected abstract void SetItemIndex(T item, int idx);

    /// <summary>Reads the index that the item stores.</summary>
    protected abstract int GetItemIndex(T item);

    /// <summary>Stores its slot in every item from <paramref name="start"/> up to, but not including, <paramref name="end"/>.</summary>
    protected virtual void SyncItemIndexRange(int start, int end)
    {
        for (var i = start; i < end; i++)
            if (buffer[i] is { } item) SetItemIndex(item, i);
    }

    public int Count => size;

    public T? this[int index]
    {
        get => buffer[index];
        set
        {
            buffer[index] = value;
            if (value is not null) SetItemIndex(value, index);
        }
    }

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

    /// <summary>Appends where the index is outside the list.</summary>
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
        SyncItemIndexRange(index, ++size);
    }

    /// <summary>The index of the item, for null that of the first empty slot; -1 where there is none.</summary>
    public int IndexOf(T? item)
    {
        if (item is null) return Array.IndexOf(buffer, null, 0, size);
        var index = GetItemIndex(item);
        return (uint)index < (uint)size && buffer[index] is { } held && held.Equals(item) ? index : -1;
    }

    /// <summary>Also finds an item whose stored index is wrong, by searching.</summary>
    public bool Contains(T? item) => IndexOf(item) >= 0 || item is not null && Array.IndexOf(buffer, item, 0, size) >= 0;

    public bool Remove(T? item) => RemoveAt(IndexOf(item));

    public bool RemoveAt(int index)
    {
        if ((uint)index >= (uint)size) return false;
        if (index < --size)
        {
            Array.Copy(buffer, index + 1, buffer, index, size - index);
            SyncItemIndexRange(index, size);
        }
        buffer[size] = null;
        return true;
    }

    /// <summary>Removes what matches and keeps the order of the rest; returns how many went.</summary>
    public int RemoveAll(Predicate<T?>? match)
    {
        if (match is null) return 0;
        var kept = 0;
        for (var i = 0; i < size; i++)
            if (!match(buffer[i])) Keep(i, kept++);
        return CutTail(kept);
    }

    /// <summary>Only empties the item's slot: the list may be walked meanwhile.</summary>
    public bool RemoveDelay(T? item)
    {
        var index = IndexOf(item);
        if (index < 0) return false;
        buffer[index] = null;
        return true;
    }

    /// <summary>Squeezes out the empty slots and returns how many there were.</summary>
    public int FinishRemoveDelay()
    {
        var kept = 0;
        for (var i = 0; i < size; i++)
            if (buffer[i] is not null) Keep(i, kept++);
        return CutTail(kept);
    }

    /// <summary>Takes the last item; null from an empty list.</summary>
    public T? Pop()
    {
        if (size == 0) return null;
        var item = buffer[--size];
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

    void Keep(int from, int to)
    {
        if (from == to) return;
        var item = buffer[to] = buffer[from];
        if (item is not null) SetItemIndex(item, to);
    }

    int CutTail(int kept)
    {
        var removed = size - kept;
        Array.Clear(buffer, kept, removed);
        size = kept;
        return removed;
    }

    /// <summary>Walks the slots, those added on the way included.</summary>
    public struct Enumerator(AdvancedList<T> list)
    {
        int index = -1;

        public readonly T? Current => list.buffer[index];
        public bool MoveNext() => ++index < list.size;
    }
}
