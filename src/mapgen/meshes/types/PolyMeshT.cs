namespace HalfedgeDS;

/// <summary>A mesh whose vertices have places. Values come into being when they are first asked for.</summary>
/// <typeparam name="P">Of places.</typeparam>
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

    protected VPropH<T> Registered<T>(VPropH<T> handle)
    {
        if (handle.idx < 0) AddProperty(handle);
        return handle;
    }

    protected FPropH<T> Registered<T>(FPropH<T> handle)
    {
        if (handle.idx < 0) AddProperty(handle);
        return handle;
    }
}

/// <summary>A mesh whose vertices also lie on a texture.</summary>
/// <typeparam name="T">Of places on the texture.</typeparam>
public class PolyMeshT<P, T> : PolyMeshT<P>, IAttribTexCoordV<T>
{
    readonly VPropH<T> m_texCoordPH = new("<Texcoord>", persistent: true);

    public virtual VPropH<T> texCoordPH => Registered(m_texCoordPH);
    public virtual T GetCoord(int vh) => GetProperty(texCoordPH, vh);
    public virtual void SetCoord(int vh, T t) => SetProperty(texCoordPH, vh, t);
}

/// <summary>A mesh whose vertices lie on a texture and have normals.</summary>
/// <typeparam name="N">Of normals.</typeparam>
public class PolyMeshT<P, T, N> : PolyMeshT<P, T>, IAttribNormalV<N>
{
    readonly VPropH<N> m_normalPH = new();

    public virtual VPropH<N> normalPH => Registered(m_normalPH);
    public virtual N GetNormal(int vh) => GetProperty(normalPH, vh);
    public virtual void SetNormal(int vh, N n) => SetProperty(normalPH, vh, n);
}
