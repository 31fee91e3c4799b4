namespace HalfedgeDS;

/// <summary>A mesh with 3D positions, whose faces have normals.</summary>
public class PolyMesh : PolyMeshT_FN<Vector3, Vector3>;
