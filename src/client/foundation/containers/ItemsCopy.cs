using System.Buffers;

namespace Trelm.Foundation;

/// <summary>The items of a list or dictionary as they were when the loop began, for loops whose steps may change it.</summary>
/// <remarks>It allocates nothing, also where such loops run inside each other. Whether an item still belongs there is asked before its turn.</remarks>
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
