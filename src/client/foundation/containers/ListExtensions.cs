using System.Runtime.CompilerServices;

namespace Trelm.Foundation;

/// <summary>Other ways to walk over the framework's lists.</summary>
public static class ListExtensions
{
    /// <inheritdoc cref="ItemsCopy{T}"/>
    /// <example><code>foreach (var unit in units.Copied()) if (units.Contains(unit)) unit.Update(dt);</code></example>
    public static ItemsCopy<T> Copied<T>(this ICollection<T> items) where T : class => new(items);

    /// <summary>The array behind the list. As long as its capacity; only the first Count entries are valid, and growing replaces it.</summary>
    public static T[] GetInternalArray<T>(this List<T> list) => ArrayAccessor<T>.Getter(list);

    /// <summary>The way to the array, made once for each element type.</summary>
    public static class ArrayAccessor<T>
    {
        public static readonly Func<List<T>, T[]> Getter = list => Items(list);

        [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "_items")]
        static extern ref T[] Items(List<T> list);
    }
}
