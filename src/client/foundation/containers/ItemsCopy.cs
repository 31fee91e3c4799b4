using System.Buffers;

namespace Trelm.Foundation;

/// <summary>A copy of the items of a list or dictionary, for loops during which the collection may change.</summary>
/// <remarks>
/// The copy uses a pooled array, so that even nested loops allocate nothing. An item may be removed from the collection before its turn in
/// the loop, so check whether the collection still contains it.
/// </remarks>
public ref struct ItemsCopy<T> where T : class
{
    readonly T[] items;
    readonly int count;
    int index = -1;

    internal ItemsCopy(ICollection<T> source)
    {
        count = source.Count;
        items = ArrayPool<T>.Shared.Rent(count);
        source.CopyTo(items, 0);
    }

    public readonly T Current => items[index];
    public readonly ItemsCopy<T> GetEnumerator() => this;
    public bool MoveNext() => ++index < count;
    public readonly void Dispose() => ArrayPool<T>.Shared.Return(items, clearArray: true);
}
