namespace HalfedgeDS;

/// <summary>A mesh whose vertices have positions.</summary>
public interface IAttribPointV<P>
{
    VPropH<P> pointPH { get; }
    P GetPoint(int vh);
    void SetPoint(int vh, P p);
}
