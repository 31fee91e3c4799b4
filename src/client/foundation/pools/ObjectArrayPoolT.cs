namespace Trelm.Foundation;

/// <summary>A pool of arrays that all have the same length. The items of an array are reset when it is released.</summary>
public class ObjectArrayPoolT<T, P> : ObjectPoolT<ArrayWrapper<T>, P> where T : IReset where P : ObjectArrayPoolT<T, P>, new()
{
    public int arraySize;

    public ObjectArrayPoolT() { }
    public ObjectArrayPoolT(int arraySize, int capacity) => Init(arraySize, capacity);

    public virtual void Init(int arraySize, int capacity)
    {
        this.arraySize = arraySize;
        Init(capacity);
    }

    public override ArrayWrapper<T> Create() => new(arraySize);
}

/// <summary>A pool of arrays for item types that need no pool class of their own.</summary>
public sealed class ObjectArrayPoolT<T> : ObjectArrayPoolT<T, ObjectArrayPoolT<T>> where T : IReset
{
    public ObjectArrayPoolT() { }
    public ObjectArrayPoolT(int arraySize, int capacity) : base(arraySize, capacity) { }
}
