namespace HalfedgeDS;

/// <summary>All values of one kind of elements.</summary>
public sealed class PropertyContainer : IDisposable
{
    /// <summary>A removed one leaves its place to the next.</summary>
    readonly List<BaseProperty?> m_properties = new(8);

    public BaseProperty? this[int idx] => (uint)idx < (uint)m_properties.Count ? m_properties[idx] : null;

    public void AddProperty<T>(PropertyH<T> ph)
    {
        var slot = m_properties.IndexOf(null);
        if (slot < 0)
        {
            slot = m_properties.Count;
            m_properties.Add(null);
        }
        m_properties[slot] = new Property<T>(ph);
        ph.Set(slot);
    }

    /// <summary>The key keeps its number.</summary>
    public void RemoveProperty(PropertyH ph)
    {
        if (this[ph.idx] is not { } property || property.m_propHandle != ph) return;
        m_properties[ph.idx] = null;
        property.Clear();
    }

    /// <summary>Null for a key that isn't here, or no longer.</summary>
    public Property<T>? GetProperty<T>(PropertyH<T> ph) => this[ph.idx] is Property<T> property && property.m_propHandle == ph ? property : null;

    public void Resize(int n)
    {
        foreach (var property in m_properties) property?.Resize(n);
    }

    public void Reserve(int n)
    {
        foreach (var property in m_properties) property?.Reserve(n);
    }

    public void Clear()
    {
        foreach (var property in m_properties) property?.Clear();
    }

    public void Dispose()
    {
        foreach (var property in m_properties) property?.Dispose();
        m_properties.Clear();
    }
}
