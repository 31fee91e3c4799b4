namespace HalfedgeDS;

/// <summary>A mesh whose vertices have normals.</summary>
public interface IAttribNormalV<N>
{
    VPropH<N> normalPH { get; }
    N GetNormal(int vh);
    void SetNormal(int vh, N n);
}
