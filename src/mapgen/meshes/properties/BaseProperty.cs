namespace HalfedgeDS;

/// <summary>The values of a property, regardless of their type.</summary>
public abstract class BaseProperty(PropertyH handle) : IDisposable
{
    /// <summary>
    /// The handle for which this property was created. It must be compared with the handle that a caller uses: after a property is removed,
    /// its handle keeps the old index, which another property can have by now.
    /// </summary>
    public PropertyH m_propHandle { get; } = handle;

    public abstract void Clear();

    /// <summary>Adds values until there are <paramref name="n"/> of them. Values are never removed.</summary>
    public abstract void Resize(int n);

    public abstract void Reserve(int n);

    public virtual void Dispose() => m_propHandle.Reset();
}
