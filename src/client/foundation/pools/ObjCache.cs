namespace Trelm.Foundation;

/// <summary>Recycles plain objects by type, so that the per-frame paths allocate nothing.</summary>
/// <remarks>Nothing is reset on the way: who pushes clears containers, who gets fills every field. An object is pushed once.</remarks>
public sealed class ObjCache
{
    /// <summary>Another one after each reset, which ends what was found before.</summary>
    object generation = new();

    readonly Dictionary<Type, PoolBase> byType = [];

    public IReadOnlyDictionary<Type, PoolBase> pools => byType;

    public T Get<T>() where T : class => PoolOf<T>().Get();

    /// <summary>Files the object under the type named by the call, which may be a base of its own; null is ignored.</summary>
    public void Push<T>(T? obj) where T : class
    {
        if (obj is not null) PoolOf<T>().Push(obj);
    }

    /// <summary>Gives a type its own factory and reset action; fails once the type has a pool.</summary>
    public void RegisterCustomObjPool<T>(ObjPool<T> pool) where T : class => byType.Add(typeof(T), pool);

    /// <summary>Drops every pool and the free objects in it.</summary>
    public void Reset()
    {
        byType.Clear();
        generation = new();
    }

    public static T CreateInst<T>() where T : class => Activator.CreateInstance<T>();

    ObjPool<T> PoolOf<T>() where T : class
    {
        if (Latest<T>.Generation == generation) return Latest<T>.Pool!;
        if (!byType.TryGetValue(typeof(T), out var pool)) byType.Add(typeof(T), pool = new ObjPool<T>(CreateInst<T>));
        Latest<T>.Generation = generation;
        return Latest<T>.Pool = (ObjPool<T>)pool;
    }

    /// <summary>The pool of a type as it was last found: one cache serves the run, so this spares a look-up by type each time.</summary>
    static class Latest<T> where T : class
    {
        public static object? Generation;
        public static ObjPool<T>? Pool;
    }
}
