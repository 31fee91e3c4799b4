using System.Collections;

namespace Trelm.Engine;

/// <summary>
/// A list of the objects below one parent, in their order. PERF: Removing an object leaves a gap, which is closed only when somebody needs
/// the index of an object behind it. So removing one of thousands costs no time.
/// </summary>
sealed class Siblings<T> : IReadOnlyList<T> where T : class, ISibling
{
    /// <summary>The objects. One that was removed leaves a gap (null) until the gap is closed.</summary>
    T?[] items = [];

    /// <summary>Number of items at the start of the list among which there is certainly no gap.</summary>
    int gaplessCount;

    /// <summary>Index behind the last object.</summary>
    int end;

    public int Count { get; private set; }

    /// <summary>A number that grows whenever an object is added, removed or moved.</summary>
    public int Changes { get; private set; }

    public T this[int index]
    {
        get
        {
            ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual((uint)index, (uint)Count, nameof(index));
            if (index >= gaplessCount) CloseGaps(index + 1);
            return items[index]!;
        }
    }

    public void Add(T item)
    {
        if (end == items.Length)
        {
            CloseGaps(Count);
            if (end >= items.Length / 2) Array.Resize(ref items, Math.Max(4, end * 2));
        }
        Put(end++, item);
        Count++;
        Changes++;
    }

    public void Remove(T item)
    {
        var index = item.Index;
        var isInList = index < end && ReferenceEquals(items[index], item);
        if (!isInList) return;
        items[index] = null;
        gaplessCount = Math.Min(gaplessCount, index);
        Count--;
        Changes++;
    }

    public int IndexOf(T item)
    {
        CloseGaps(Count);
        return item.Index;
    }

    /// <summary>Moves an object to another index.</summary>
    public void Move(T item, int index)
    {
        Remove(item);
        Add(item);
        CloseGaps(Count);
        // The item is the last one now. Move those that will follow it back by one.
        var lastIndex = Count - 1;
        var newIndex = Math.Clamp(index, 0, lastIndex);
        for (var i = lastIndex; i > newIndex; i--) Put(i, items[i - 1]!);
        Put(newIndex, item);
    }

    public IEnumerator<T> GetEnumerator()
    {
        var changesBefore = Changes;
        for (var i = 0; i < Count; i++)
        {
            yield return this[i];
            if (Changes != changesBefore) throw new InvalidOperationException("Objects came or went while somebody walked through them.");
        }
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    void Put(int index, T item)
    {
        items[index] = item;
        item.Index = index;
    }

    /// <summary>Closes the gaps among the first objects, up to the given number of them.</summary>
    void CloseGaps(int count)
    {
        for (var i = gaplessCount; gaplessCount < count; i++)
        {
            if (items[i] is not { } item) continue;
            if (i != gaplessCount)
            {
                items[i] = null;
                Put(gaplessCount, item);
            }
            gaplessCount++;
        }
        if (count == Count) end = count;
    }
}
