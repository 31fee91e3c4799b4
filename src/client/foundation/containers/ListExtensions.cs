using System.Runtime.CompilerServices;

namespace Trelm.Foundation;

/// <summary>Additional ways to go through a list: over a copy of its items, or directly over its internal array.</summary>
public static class ListExtensions
{
    /// <inheritdoc cref="ItemsCopy{T}"/>
    /// <example><code>foreach (var unit in units.Copied()) if (units.Contains(unit)) unit.Update(dt);</code></example>
    public static ItemsCopy<T> Copied<T>(this ICollection<T> items) where T : class => new(items);

    /// <summary>
    /// Returns the internal array of a list. Only the first Count entries are valid, and the list replaces the array when it grows.
    /// </summary>
    public static T[] GetInternalArray<T>(this List<T> list) => ArrayAccessor<T>.Getter(list);

    /// <summary>Gives access to the private array of a list. The delegate is created only once for each item type.</summary>
    public static class ArrayAccessor<T>
    {
        public static readonly Func<List<T>, T[]> Getter = list => Items(list);

        [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "_items")]
        static extern ref T[] Items(List<T> list);
    }
}
