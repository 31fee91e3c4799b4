namespace HalfedgeDS;

/// <summary>
/// Stores properties for the elements of a mesh, such as the position of each vertex. Callers add a property with a handle
/// (<see cref="PropertyH"/>), and use the same handle to read and set its values.
/// </summary>
public abstract class BaseKernel : IDisposable
{
    /// <summary>The handle that means "no element".</summary>
    public const int InvalidHandle = -1;

    /// <summary>The properties of the vertices, edges, half-edges and faces.</summary>
    protected readonly PropertyContainer m_vprops = new(), m_eprops = new(), m_hprops = new(), m_fprops = new();

    public abstract int vertexCount { get; }
    public abstract int edgeCount { get; }
    public abstract int faceCount { get; }
    public int halfedgeCount => 2 * edgeCount;

    public void AddProperty<T>(VPropH<T> ph)
    {
        m_vprops.AddProperty(ph);
        m_vprops.Resize(vertexCount);
    }

    public void AddProperty<T>(EPropH<T> ph)
    {
        m_eprops.AddProperty(ph);
        m_eprops.Resize(edgeCount);
    }

    public void AddProperty<T>(HPropH<T> ph)
    {
        m_hprops.AddProperty(ph);
        m_hprops.Resize(halfedgeCount);
    }

    public void AddProperty<T>(FPropH<T> ph)
    {
        m_fprops.AddProperty(ph);
        m_fprops.Resize(faceCount);
    }

    public void RemoveProperty<T>(PropertyH<T> ph) => ContainerOf(ph).RemoveProperty(ph);

    /// <summary>Returns all values of a property, or null when the property was not added to this mesh.</summary>
    public Property<T>? GetProperty<T>(PropertyH<T> ph) => ContainerOf(ph).GetProperty(ph);

    public T GetProperty<T>(PropertyH<T> ph, int handle) => GetExistingProperty(ph)[handle];
    public void SetProperty<T>(PropertyH<T> ph, int handle, T value) => GetExistingProperty(ph)[handle] = value;

    /// <summary>Removes the values of all elements. The properties themselves stay, so that new elements get values again.</summary>
    public virtual void Clear()
    {
        m_vprops.Clear();
        m_eprops.Clear();
        m_hprops.Clear();
        m_fprops.Clear();
    }

    /// <summary>Removes all properties. Their handles can then be added to another mesh.</summary>
    public virtual void Dispose()
    {
        m_vprops.Dispose();
        m_eprops.Dispose();
        m_hprops.Dispose();
        m_fprops.Dispose();
        GC.SuppressFinalize(this);
    }

    protected void ResizeVProps(int n) => m_vprops.Resize(n);
    protected void ResizeFProps(int n) => m_fprops.Resize(n);

    protected void ResizeEProps(int n)
    {
        m_eprops.Resize(n);
        m_hprops.Resize(2 * n);
    }

    protected void ReserveVProps(int n) => m_vprops.Reserve(n);
    protected void ReserveFProps(int n) => m_fprops.Reserve(n);

    protected void ReserveEProps(int n)
    {
        m_eprops.Reserve(n);
        m_hprops.Reserve(2 * n);
    }

    /// <summary>Returns all values of a property. Throws if the property was not added to this mesh.</summary>
    Property<T> GetExistingProperty<T>(PropertyH<T> ph) =>
        GetProperty(ph) ?? throw new ArgumentException($"This mesh has no property {ph.propertyName}. Call AddProperty first.");

    /// <summary>Returns the properties of the kind of element to which a handle belongs.</summary>
    PropertyContainer ContainerOf<T>(PropertyH<T> ph) => ph switch
    {
        VPropH<T> => m_vprops,
        EPropH<T> => m_eprops,
        HPropH<T> => m_hprops,
        FPropH<T> => m_fprops,
        _ => throw new ArgumentException($"The property {ph.propertyName} needs a handle of the type VPropH, EPropH, HPropH or FPropH."),
    };
}
