namespace HalfedgeDS;

/// <summary>A mesh in space whose faces have normals.</summary>
public class PolyMesh : PolyMeshT_FN<Vector3, Vector3>;
