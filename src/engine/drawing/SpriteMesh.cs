namespace Trelm.Engine;

/// <summary>A flat piece of a drawn figure: its outline as a mesh, and the picture on it.</summary>
public sealed class SpriteMesh : EngineObject
{
    public Mesh? Mesh;
    public Texture? Texture;
}
