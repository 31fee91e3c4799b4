namespace HalfedgeDS;

/// <summary>A mesh in space.</summary>
public class PolyMeshBase : PolyMeshT<Vector3>;
