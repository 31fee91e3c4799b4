using System.Collections;

namespace Trelm.Engine;

/// <summary>
/// A list of the objects below one parent, in their order. PERF: Removing an object leaves a gap, which is closed only when somebody needs
/// the index of an object behind it. So removing one of thousands costs no time.
/// </summary>
sealed class Siblings<T> : IReadOnlyList<T> where T : class, ISibling
{
    T?[] places = [];

    /// <summary>There are no gaps in front of the index <see cref="closed"/>, and no objects from the index <see cref="end"/> on.</summary>
    int closed, end;

    public int Count { get; private set; }

    /// <summary>A number that grows whenever an object is added, removed or moved.</summary>
    public int Changes { get; private set; }

    public T this[int index]
    {
        get
        {
            ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual((uint)index, (uint)Count, nameof(index));
            if (index >= closed) Close(index + 1);
            return places[index]!;
        }
    }

    public void Add(T item)
    {
        if (end == places.Length)
        {
            Close(Count);
            if (end >= places.Length / 2) Array.Resize(ref places, Math.Max(4, end * 2));
        }
        Put(end++, item);
        Count++;
        Changes++;
    }

    public void Remove(T item)
    {
        var place = item.Place;
        if (place >= end || !ReferenceEquals(places[place], item)) return;
        places[place] = null;
        closed = Math.Min(closed, place);
        Count--;
        Changes++;
    }

    public int IndexOf(T item)
    {
        Close(Count);
        return item.Place;
    }

    /// <summary>Moves an object to another index.</summary>
    public void Move(T item, int index)
    {
        Remove(item);
        Add(item);
        Close(Count);
        var at = Count - 1;
        for (index = Math.Clamp(index, 0, at); at > index; at--) Put(at, places[at - 1]!);
        Put(index, item);
    }

    public IEnumerator<T> GetEnumerator()
    {
        var before = Changes;
        for (var i = 0; i < Count; i++)
        {
            yield return this[i];
            if (Changes != before) throw new InvalidOperationException("Objects came or went while somebody walked through them.");
        }
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    void Put(int place, T item)
    {
        places[place] = item;
        item.Place = place;
    }

    /// <summary>Closes the gaps among the first objects, up to the given number of them.</summary>
    void Close(int count)
    {
        for (var from = closed; closed < count; from++)
        {
            if (places[from] is not { } item) continue;
            if (from != closed)
            {
                places[from] = null;
                Put(closed, item);
            }
            closed++;
        }
        if (count == Count) end = count;
    }
}
