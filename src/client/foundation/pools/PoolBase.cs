namespace Trelm.Foundation;

/// <summary>Base of the pools of plain objects. It counts their items.</summary>
public abstract class PoolBase : IDisposable
{
    /// <summary>Number of items that this pool has created.</summary>
    public int totalCount;

    /// <summary>Number of unused items in the pool.</summary>
    public int freeCount;

    public virtual void Dispose()
    {
        totalCount = 0;
        freeCount = 0;
    }
}
