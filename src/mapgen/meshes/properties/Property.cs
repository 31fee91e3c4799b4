namespace HalfedgeDS;

/// <summary>The values of a property: one for each element of the same kind, for example one for each vertex of a mesh.</summary>
public sealed class Property<T>(PropertyH handle) : BaseProperty(handle)
{
    readonly SectionList<T> m_props = new();

    public ref T this[int handle] => ref m_props[handle];

    public override void Clear() => m_props.Clear();

    public override void Resize(int n)
    {
        // Create an object for each element, because changing a shared one would change other elements as well.
        while (m_props.Count < n) m_props.Add(typeof(T).IsValueType ? default! : Activator.CreateInstance<T>());
    }

    public override void Reserve(int n)
    {
        if (m_props.Capacity < n) m_props.Capacity = n;
    }

    public override void Dispose()
    {
        m_props.Dispose();
        base.Dispose();
    }
}
