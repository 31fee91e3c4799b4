using System.Runtime.CompilerServices;

namespace Trelm.Foundation;

/// <summary>Access to the array behind a framework list, without a copy.</summary>
public static class ListExtensions
{
    /// <summary>As long as the list's capacity; only the first Count entries are valid, and growing replaces it.</summary>
    public static T[] GetInternalArray<T>(this List<T> list) => ArrayAccessor<T>.Getter(list);

    /// <summary>The way to the array, made once for each element type.</summary>
    public static class ArrayAccessor<T>
    {
        public static readonly Func<List<T>, T[]> Getter = list => Items(list);

        [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "_items")]
        static extern ref T[] Items(List<T> list);
    }
}
