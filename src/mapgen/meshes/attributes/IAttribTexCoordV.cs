namespace HalfedgeDS;

/// <summary>A mesh whose vertices have texture coordinates.</summary>
public interface IAttribTexCoordV<T>
{
    VPropH<T> texCoordPH { get; }
    T GetCoord(int vh);
    void SetCoord(int vh, T t);
}
