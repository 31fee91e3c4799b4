namespace HalfedgeDS;

/// <summary>A mesh whose vertices have positions. Each property is added to the mesh when it is first used.</summary>
/// <typeparam name="P">Type of the positions.</typeparam>
public class PolyMeshT<P> : PolyConnectivity, IAttribPointV<P>
{
    readonly VPropH<P> m_pointPH = new("<Position>", persistent: true);

    public virtual VPropH<P> pointPH => Registered(m_pointPH);
    public virtual P GetPoint(int vh) => GetProperty(pointPH, vh);
    public virtual void SetPoint(int vh, P p) => SetProperty(pointPH, vh, p);

    public int AddVertex(P p)
    {
        var vh = AddVertex();
        SetPoint(vh, p);
        return vh;
    }

    /// <summary>Adds a property to the mesh if this has not happened yet, and returns its handle.</summary>
    protected VPropH<T> Registered<T>(VPropH<T> handle)
    {
        if (handle.idx < 0) AddProperty(handle);
        return handle;
    }

    /// <inheritdoc cref="Registered{T}(VPropH{T})"/>
    protected FPropH<T> Registered<T>(FPropH<T> handle)
    {
        if (handle.idx < 0) AddProperty(handle);
        return handle;
    }
}

/// <summary>A mesh whose vertices have positions and texture coordinates.</summary>
/// <typeparam name="T">Type of the texture coordinates.</typeparam>
public class PolyMeshT<P, T> : PolyMeshT<P>, IAttribTexCoordV<T>
{
    readonly VPropH<T> m_texCoordPH = new("<Texcoord>", persistent: true);

    public virtual VPropH<T> texCoordPH => Registered(m_texCoordPH);
    public virtual T GetCoord(int vh) => GetProperty(texCoordPH, vh);
    public virtual void SetCoord(int vh, T t) => SetProperty(texCoordPH, vh, t);
}

/// <summary>A mesh whose vertices have positions, texture coordinates and normals.</summary>
/// <typeparam name="N">Type of the normals.</typeparam>
public class PolyMeshT<P, T, N> : PolyMeshT<P, T>, IAttribNormalV<N>
{
    readonly VPropH<N> m_normalPH = new();

    public virtual VPropH<N> normalPH => Registered(m_normalPH);
    public virtual N GetNormal(int vh) => GetProperty(normalPH, vh);
    public virtual void SetNormal(int vh, N n) => SetProperty(normalPH, vh, n);
}
