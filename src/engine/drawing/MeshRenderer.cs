namespace Trelm.Engine;

/// <summary>Draws a mesh without bones.</summary>
public sealed class MeshRenderer : Renderer
{
    [Serialised] public Mesh? Mesh { get; set; }

    private protected override Mesh? Geometry => Mesh;
}
