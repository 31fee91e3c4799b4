namespace Trelm.Foundation;

/// <summary>A stack of free objects of one type, with a factory for when it is empty.</summary>
public sealed class ObjPool<T>(Func<T> factory, Action<T>? reset = null) : PoolBase where T : class
{
    readonly Stack<T> free = new();

    /// <summary>The object pushed last, as it was pushed, or a new one.</summary>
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

    public void Push(T obj)
    {
        reset?.Invoke(obj);
        free.Push(obj);
        freeCount++;
    }
}
