namespace Trelm.Battle;

public sealed partial class InstancedThread
{
    /// <summary>One mesh of a figure.</summary>
    public class MeshInstance
    {
        public readonly InstancedSkinnedMesh.Instance m_instance = new();
        public InstancedSkinnedMesh? m_mesh;

        public void Init(InstancedSkinnedMesh mesh, Color clr) { }

        /// <summary>Gives the mesh back.</summary>
        public void OnRecycled() { }
    }
}
