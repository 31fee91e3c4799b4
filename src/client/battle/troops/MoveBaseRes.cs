namespace Trelm.Battle;

/// <summary>Holds the materials and the mesh with which scripts show where a base can be moved.</summary>
[Exposed]
public sealed class MoveBaseRes : Component
{
    public Material? greenMaterial, redMaterial, blockMaterial;
    public Mesh? gridMesh;
}
