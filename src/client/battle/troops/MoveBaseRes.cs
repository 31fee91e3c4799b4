namespace Trelm.Battle;

/// <summary>Holds what the scripts need to show where a base may go.</summary>
[Exposed]
public sealed class MoveBaseRes : Component
{
    public Material? greenMaterial, redMaterial, blockMaterial;
    public Mesh? gridMesh;
}
