using System.Collections;

namespace Trelm.Engine;

/// <summary>Objects below one parent, in their order. Who leaves leaves a gap, closed only when somebody counts past it: of thousands, any can go at no cost.</summary>
sealed class Siblings<T> : IReadOnlyList<T> where T : class, ISibling
{
    T?[] places = [];

    /// <summary>Before the first there is no gap, behind the second there is nobody.</summary>
    int closed, end;

    public int Count { get; private set; }

    /// <summary>Grows whenever somebody comes, goes or changes places.</summary>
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

    /// <summary>Gives one of them another place among the others.</summary>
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

    /// <summary>Moves up so many that no gap is before or among them.</summary>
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
