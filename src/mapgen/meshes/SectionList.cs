using System.Collections;

namespace HalfedgeDS;

/// <summary>
/// A list that stores its elements in sections of equal size. When it grows, existing elements are not moved, so references to them stay
/// valid.
/// </summary>
/// <param name="section">Number of elements in a section.</param>
public sealed class SectionList<T>(int section = SectionList<T>.UsualSection) : IEnumerable<T>, IDisposable
{
    const int UsualSection = 4096;

    readonly List<T[]> sections = [];
    int count, capacity;

    public int Count => count;

    /// <summary>
    /// Number of elements that the allocated sections can hold. Setting a lower value does not free any section, and a value below
    /// <see cref="Count"/> is ignored.
    /// </summary>
    public int Capacity
    {
        get => capacity;
        set
        {
            if (value < count || value == capacity) return;
            var needed = (value + section - 1) / section;
            while (sections.Count < needed) sections.Add(new T[section]);
            capacity = needed * section;
        }
    }

    public ref T this[int index]
    {
        get
        {
            if ((uint)index >= (uint)count) ThrowOutside(index);
            return ref sections[index / section][index % section];
        }
    }

    public void Add(T value)
    {
        if (count == capacity) Capacity = count + 1;
        sections[count / section][count % section] = value;
        count++;
    }

    /// <summary>Removes all elements. The sections stay allocated for new ones.</summary>
    public void Clear()
    {
        foreach (var part in sections) Array.Clear(part);
        count = 0;
    }

    public void Dispose()
    {
        sections.Clear();
        count = capacity = 0;
    }

    public Enumerator GetEnumerator() => new(this);
    IEnumerator<T> IEnumerable<T>.GetEnumerator() => GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>
    /// Throws the exception for an index outside of the list. PERF: This is a method of its own, so that the indexer stays small enough to
    /// be inlined.
    /// </summary>
    static void ThrowOutside(int index) =>
        throw new ArgumentOutOfRangeException(nameof(index), index, "The list has no element with this index.");

    public struct Enumerator(SectionList<T> list) : IEnumerator<T>
    {
        int index;

        public T Current { get; private set; } = default!;
        readonly object? IEnumerator.Current => Current;

        public bool MoveNext()
        {
            var isThere = index < list.Count;
            Current = isThere ? list[index++] : default!;
            return isThere;
        }

        public void Reset() => index = 0;
        public readonly void Dispose() { }
    }
}
