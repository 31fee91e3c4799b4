namespace HalfedgeDS;

/// <summary>Vertices have places on a texture.</summary>
public interface IAttribTexCoordV<T>
{
    VPropH<T> texCoordPH { get; }
    T GetCoord(int vh);
    void SetCoord(int vh, T t);
}
