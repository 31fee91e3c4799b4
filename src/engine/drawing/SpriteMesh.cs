namespace Trelm.Engine;

/// <summary>One piece of a flat picture that bones can move: a mesh with its outline, and the texture on it.</summary>
public sealed class SpriteMesh : EngineObject
{
    public Mesh? Mesh;
    public Texture? Texture;
}
