namespace Trelm.Foundation;

/// <summary>Pools for plain objects, one for each type. With them, code that runs in every frame does not allocate.</summary>
/// <remarks>
/// The objects are not reset. Clear their containers before you push them, and set all fields after you get them. Do not push an object
/// twice.
/// </remarks>
public sealed class ObjCache
{
    /// <summary>
    /// Identifies the current set of pools. <see cref="Reset"/> replaces this object, so that the pools that <see cref="Remembered{T}"/>
    /// holds are recognised as old.
    /// </summary>
    object generation = new();

    readonly Dictionary<Type, PoolBase> byType = [];

    public IReadOnlyDictionary<Type, PoolBase> pools => byType;

    public T Get<T>() where T : class => PoolOf<T>().Get();

    /// <summary>Puts an unused object into the pool of T, which may also be a base type of the object. Null is ignored.</summary>
    public void Push<T>(T? obj) where T : class
    {
        if (obj is not null) PoolOf<T>().Push(obj);
    }

    /// <summary>
    /// Adds a pool for a type that needs a factory or a reset action of its own. Throws an exception if the type already has a pool.
    /// </summary>
    public void RegisterCustomObjPool<T>(ObjPool<T> pool) where T : class => byType.Add(typeof(T), pool);

    /// <summary>Removes all pools with their unused objects.</summary>
    public void Reset()
    {
        byType.Clear();
        generation = new();
    }

    public static T CreateInst<T>() where T : class => Activator.CreateInstance<T>();

    /// <summary>Returns the pool of a type, and creates it on first use.</summary>
    ObjPool<T> PoolOf<T>() where T : class
    {
        // The generation changes when all pools are removed. If it is still the same, the pool that was used last time is valid.
        if (Remembered<T>.Generation == generation) return Remembered<T>.Pool!;
        if (!byType.TryGetValue(typeof(T), out var pool))
        {
            pool = new ObjPool<T>(CreateInst<T>);
            byType.Add(typeof(T), pool);
        }
        Remembered<T>.Generation = generation;
        Remembered<T>.Pool = (ObjPool<T>)pool;
        return Remembered<T>.Pool;
    }

    /// <summary>
    /// PERF: Remembers the pool of each type in a static field, which is faster to reach than an entry of the dictionary. If several caches
    /// are used in turn, the field has to be set again each time.
    /// </summary>
    static class Remembered<T> where T : class
    {
        public static object? Generation;
        public static ObjPool<T>? Pool;
    }
}
