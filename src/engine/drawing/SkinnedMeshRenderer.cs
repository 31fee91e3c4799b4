namespace Trelm.Engine;

/// <summary>Shows a mesh that follows bones.</summary>
public sealed class SkinnedMeshRenderer : BoneRenderer
{
    [Serialised] public Mesh? Mesh { get; set; }

    private protected override Mesh? Geometry => Mesh;
}
