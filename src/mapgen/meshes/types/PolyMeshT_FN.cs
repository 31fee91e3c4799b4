namespace HalfedgeDS;

/// <summary>A mesh whose faces have normals.</summary>
public class PolyMeshT_FN<P, N> : PolyMeshT<P>, IAttribNormalF<N>
{
    readonly FPropH<N> m_faceNormalPH = new("<FaceNormal>");

    public virtual FPropH<N> faceNormalPH => Registered(m_faceNormalPH);
    public virtual N GetFaceNormal(int fh) => GetProperty(faceNormalPH, fh);
    public virtual void SetFaceNormal(int fh, N n) => SetProperty(faceNormalPH, fh, n);
}
