namespace Trelm.Engine;

/// <summary>Shows a mesh that does not bend.</summary>
public sealed class MeshRenderer : Renderer
{
    [Serialised] public Mesh? Mesh { get; set; }

    private protected override Mesh? Geometry => Mesh;
}
