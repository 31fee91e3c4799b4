namespace HalfedgeDS;

/// <summary>All properties of one kind of element, such as the properties of the vertices.</summary>
public sealed class PropertyContainer : IDisposable
{
    /// <summary>
    /// The properties by the index in their handles. Removing a property leaves null at its index, which the next new property takes.
    /// </summary>
    readonly List<BaseProperty?> m_properties = new(8);

    public BaseProperty? this[int idx] => (uint)idx < (uint)m_properties.Count ? m_properties[idx] : null;

    /// <summary>Adds a property, and stores its index in the handle.</summary>
    public void AddProperty<T>(PropertyH<T> ph)
    {
        // Take the place of a removed property if there is one.
        var slot = m_properties.IndexOf(null);
        if (slot < 0)
        {
            slot = m_properties.Count;
            m_properties.Add(null);
        }
        m_properties[slot] = new Property<T>(ph);
        ph.Set(slot);
    }

    /// <summary>Removes a property with its values. The index in the handle does not change.</summary>
    public void RemoveProperty(PropertyH ph)
    {
        if (this[ph.idx] is not { } property || property.m_propHandle != ph) return;
        m_properties[ph.idx] = null;
        property.Clear();
    }

    /// <summary>Returns the property of a handle, or null when it was never added here, or was removed.</summary>
    public Property<T>? GetProperty<T>(PropertyH<T> ph) =>
        this[ph.idx] is Property<T> property && property.m_propHandle == ph ? property : null;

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
