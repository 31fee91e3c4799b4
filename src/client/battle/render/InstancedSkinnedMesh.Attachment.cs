namespace Trelm.Battle;

public sealed partial class InstancedSkinnedMesh
{
    /// <summary>A rigid mesh that figures carry, drawn for all of them at once.</summary>
    public sealed class Attachment
    {
        public Mesh? m_mesh;
        public Material? m_material;

        public void AddInstance(in Matrix place) { }
        public void Clear() { }
        public void DrawCall() { }
    }
}
