namespace HalfedgeDS;

/// <summary>A mesh whose vertices and faces have normals.</summary>
public class PolyMeshT_VN_FN<P, N> : PolyMeshT<P>, IAttribNormalV<N>, IAttribNormalF<N>
{
    // Do not correct the spelling mistake in this name, because other code may identify the property by it.
    readonly VPropH<N> m_normalPH = new("<VertexNoraml>");
    readonly FPropH<N> m_faceNormalPH = new("<FaceNormal>");

    public virtual VPropH<N> normalPH => Registered(m_normalPH);
    public virtual N GetNormal(int vh) => GetProperty(normalPH, vh);
    public virtual void SetNormal(int vh, N n) => SetProperty(normalPH, vh, n);

    public virtual FPropH<N> faceNormalPH => Registered(m_faceNormalPH);
    public virtual N GetFaceNormal(int fh) => GetProperty(faceNormalPH, fh);
    public virtual void SetFaceNormal(int fh, N n) => SetProperty(faceNormalPH, fh, n);
}
