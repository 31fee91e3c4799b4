namespace Trelm.Engine;

/// <summary>Draws a mesh that is deformed by bones.</summary>
public sealed class SkinnedMeshRenderer : BoneRenderer
{
    [Serialised] public Mesh? Mesh { get; set; }

    private protected override Mesh? Geometry => Mesh;
}
