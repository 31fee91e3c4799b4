namespace HalfedgeDS;

/// <summary>The values behind a key, whatever their type.</summary>
public abstract class BaseProperty(PropertyH handle) : IDisposable
{
    /// <summary>The key that it was made for. A key that was removed may still have the number of this one.</summary>
    public PropertyH m_propHandle { get; } = handle;

    public abstract void Clear();

    /// <summary>Gives each element a value, up to a number of them; it never takes any away.</summary>
    public abstract void Resize(int n);

    public abstract void Reserve(int n);

    public virtual void Dispose() => m_propHandle.Reset();
}
