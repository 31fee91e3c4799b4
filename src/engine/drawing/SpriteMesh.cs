namespace Trelm.Engine;

/// <summary>One flat piece of a two-dimensional figure: a mesh with its outline, and the texture on it.</summary>
public sealed class SpriteMesh : EngineObject
{
    public Mesh? Mesh;
    public Texture? Texture;
}
