using System.Collections;

namespace Trelm.Engine;

/// <summary>
/// The ordered list of the objects below one parent. PERF: Removing an object only leaves a gap in the array, so that it takes no time to
/// remove one of thousands. The gaps before an object are closed when its index is needed.
/// </summary>
sealed class Siblings<T> : IReadOnlyList<T> where T : class, ISibling
{
    const string changedInLoop = "Objects were added, removed or moved during a foreach loop over them. Loop over a copy of the list.";

    /// <summary>The objects. A removed object leaves a gap (null) until the gap is closed.</summary>
    T?[] items = [];

    /// <summary>Number of items at the start of the array that are known to contain no gap.</summary>
    int gaplessCount;

    /// <summary>Index after the last object in the array.</summary>
    int end;

    public int Count { get; private set; }

    /// <summary>A number that grows whenever an object is added, removed or moved. Loops compare it to notice changes.</summary>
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

    /// <summary>Adds an object at the end of the list.</summary>
    public void Add(T item)
    {
        if (end == items.Length)
        {
            // Closing the gaps may make enough room. Only enlarge the array if at least half of it is still used.
            CloseAllGaps();
            if (end >= items.Length / 2) Array.Resize(ref items, Math.Max(4, end * 2));
        }
        Put(end, item);
        end++;
        Count++;
        Changes++;
    }

    /// <summary>Removes an object if the list contains it.</summary>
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

    /// <summary>Returns the index of an object, which must be in the list.</summary>
    public int IndexOf(T item)
    {
        CloseAllGaps();
        return item.Index;
    }

    /// <summary>Moves an object to another index. The objects in between move by one.</summary>
    public void Move(T item, int index)
    {
        // Move the object to the end of the list. Removing it leaves a gap in the array, so close all gaps before using indices.
        Remove(item);
        Add(item);
        CloseAllGaps();
        // Make room for it at the new index: move all objects from this index onwards one place towards the end.
        var lastIndex = Count - 1;
        var newIndex = Math.Clamp(index, 0, lastIndex);
        for (var i = lastIndex; i > newIndex; i--) Put(i, items[i - 1]!);
        Put(newIndex, item);
    }

    /// <summary>Returns the objects in their order. Throws if the list changes during the loop.</summary>
    public IEnumerator<T> GetEnumerator()
    {
        var changesBefore = Changes;
        for (var i = 0; i < Count; i++)
        {
            yield return this[i];
            if (Changes != changesBefore) throw new InvalidOperationException(changedInLoop);
        }
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>Writes an object to the array, and stores the index in the object.</summary>
    void Put(int index, T item)
    {
        items[index] = item;
        item.Index = index;
    }

    void CloseAllGaps() => CloseGaps(Count);

    /// <summary>
    /// Moves objects towards the start of the array until the first <paramref name="count"/> objects stand there without gaps.
    /// </summary>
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
        // All gaps are closed now, so the used part of the array ends after the last object.
        if (count == Count) end = count;
    }
}
