namespace HalfedgeDS;

/// <summary>A mesh whose faces have normals.</summary>
public interface IAttribNormalF<N>
{
    FPropH<N> faceNormalPH { get; }
    N GetFaceNormal(int fh);
    void SetFaceNormal(int fh, N n);
}
