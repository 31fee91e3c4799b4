namespace Trelm.Foundation;

/// <summary>An array of fixed length that can be pooled and reset as a whole.</summary>
public sealed class ArrayWrapper<T> : IReset where T : IReset
{
    public readonly T[]? data;

    public ArrayWrapper() { }
    public ArrayWrapper(int size) => data = new T[size];
    public ArrayWrapper(int size, T value) : this(size) => Array.Fill(data!, value);

    public int Count => data?.Length ?? 0;
    public int Length => Count;

    public T this[int index]
    {
        get => data![index];
        set => data![index] = value;
    }

    public void Reset()
    {
        if (data is null) return;
        foreach (ref var item in data.AsSpan())
            if (item is not null) item.Reset();
    }
}
