namespace HalfedgeDS;

/// <summary>A mesh with 3D positions.</summary>
public class PolyMeshBase : PolyMeshT<Vector3>;
