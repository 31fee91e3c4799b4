namespace Trelm.Foundation;

/// <summary>A stack of unused objects of one type. If it is empty, a factory creates a new object.</summary>
public sealed class ObjPool<T>(Func<T> factory, Action<T>? reset = null) : PoolBase where T : class
{
    readonly Stack<T> free = new();

    /// <summary>Returns the object that was pushed last, or a new one.</summary>
    public T Get()
    {
        if (free.TryPop(out var obj))
        {
            freeCount--;
            return obj;
        }
        totalCount++;
        return factory();
    }

    /// <summary>Resets an object and adds it to the unused ones.</summary>
    public void Push(T obj)
    {
        reset?.Invoke(obj);
        free.Push(obj);
        freeCount++;
    }
}
