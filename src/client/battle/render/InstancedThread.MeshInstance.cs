namespace Trelm.Battle;

public sealed partial class InstancedThread
{
    /// <summary>One mesh of a figure. It has two sets of values, one for the main thread and one for the worker thread.</summary>
    public class MeshInstance
    {
        /// <summary>The place, colour and turret of the mesh, as the main thread has set them last.</summary>
        public readonly InstancedSkinnedMesh.Instance m_instance = new();

        /// <summary>
        /// The values that the worker thread animates and draws. They are copied from <see cref="m_instance"/> before each job.
        /// </summary>
        internal readonly InstancedSkinnedMesh.Instance drawn = new();
        public InstancedSkinnedMesh? m_mesh;

        public void Init(InstancedSkinnedMesh mesh, Color clr)
        {
            m_mesh = mesh;
            m_instance.Init();
            drawn.Init();
            m_instance.m_color = new(clr.R, clr.G, clr.B, 1f);
        }

        /// <summary>Releases the mesh.</summary>
        public void OnRecycled()
        {
            if (m_mesh is not null) FactoryInstanced.Instance.Destroy(m_mesh);
            m_mesh = null;
        }

        /// <param name="amount">How grey the mesh becomes, from 0 (normal colours) to 1.</param>
        public void SetGray(float amount) => m_instance.m_gray = Maths.Clamp01(amount);

        /// <inheritdoc cref="Character.SetScanParam"/>
        public void SetScanParam(Vector4 scan)
        {
            m_instance.m_parameters_3.X = scan.X;
            m_instance.m_parameters_3.Y = scan.Y;
        }

        /// <summary>Selects whether the mesh is drawn with the weaker colours of an enemy.</summary>
        public void SetEnemyDesaturate(bool isEnemy) => m_instance.m_parameters_3.Z = isEnemy ? 1f : 0f;

        /// <param name="angle">Angle of the turret in radians.</param>
        public void SetMainWeaponAngle(float angle) => m_instance.mainWeaponAngle = angle;

        /// <summary>Sets the opacity of the mesh, from 0 to 1.</summary>
        public void SetAlpha(float alpha) => m_instance.m_color.W = alpha;

        /// <summary>Moves the turret away from its place, as an explosion does. The offset is in the space of the model.</summary>
        public void SetMainWeaponLocalPosOffset(Vector3 offset) => m_instance.mainWeaponLocalPosOffset = offset;
    }
}
