namespace Trelm.Battle;

public sealed partial class InstancedThread
{
    /// <summary>One mesh of a figure.</summary>
    public class MeshInstance
    {
        /// <summary>The values of the main thread.</summary>
        public readonly InstancedSkinnedMesh.Instance m_instance = new();

        /// <summary>What the worker poses and draws: the values as they were when the job began.</summary>
        internal readonly InstancedSkinnedMesh.Instance drawn = new();
        public InstancedSkinnedMesh? m_mesh;

        public void Init(InstancedSkinnedMesh mesh, Color clr)
        {
            m_mesh = mesh;
            m_instance.Init();
            drawn.Init();
            m_instance.m_color = new(clr.R, clr.G, clr.B, 1f);
        }

        /// <summary>Gives the mesh back.</summary>
        public void OnRecycled()
        {
            if (m_mesh is not null) FactoryInstanced.Instance.Destroy(m_mesh);
            m_mesh = null;
        }

        /// <param name="amount">From 0 to 1.</param>
        public void SetGray(float amount) => m_instance.m_gray = Maths.Clamp01(amount);

        /// <summary>The light that runs over the mesh; only x and y count.</summary>
        public void SetScanParam(Vector4 scan) => (m_instance.m_parameters_3.X, m_instance.m_parameters_3.Y) = (scan.X, scan.Y);

        /// <summary>Makes an enemy less colourful.</summary>
        public void SetEnemyDesaturate(bool isEnemy) => m_instance.m_parameters_3.Z = isEnemy ? 1f : 0f;

        /// <param name="angle">In radians.</param>
        public void SetMainWeaponAngle(float angle) => m_instance.mainWeaponAngle = angle;

        public void SetAlpha(float alpha) => m_instance.m_color.W = alpha;

        /// <summary>Throws the turret off its place, in the model's frame.</summary>
        public void SetMainWeaponLocalPosOffset(Vector3 offset) => m_instance.mainWeaponLocalPosOffset = offset;
    }
}
