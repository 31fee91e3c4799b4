namespace HalfedgeDS;

/// <summary>Vertices have places.</summary>
public interface IAttribPointV<P>
{
    VPropH<P> pointPH { get; }
    P GetPoint(int vh);
    void SetPoint(int vh, P p);
}
