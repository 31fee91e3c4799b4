namespace Trelm.Foundation;

/// <summary>What every pool of plain objects counts.</summary>
public abstract class PoolBase : IDisposable
{
    /// <summary>Items this pool has made.</summary>
    public int totalCount;

    /// <summary>Items that lie free in the pool.</summary>
    public int freeCount;

    public virtual void Dispose()
    {
        totalCount = 0;
        freeCount = 0;
    }
}
