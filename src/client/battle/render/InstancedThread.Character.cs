using Trelm.Foundation;

namespace Trelm.Battle;

public sealed partial class InstancedThread
{
    /// <summary>The animated meshes of one figure, which play their clips together.</summary>
    public partial class Character
    {
        readonly Lock gate = new();

        /// <summary>A place is empty where the mesh could not be made.</summary>
        internal List<MeshInstance?>? m_meshes;

        /// <summary>Its place among the figures of this frame; -1 outside.</summary>
        internal int registered = -1;

        /// <summary>Seconds that its clips must catch up, as the main thread says and as the worker has them.</summary>
        internal float missed;
        float caughtUp;

        /// <summary>The bones and clips of its meshes; null before it has one.</summary>
        public AnimationDataSet? animationDataSet { get; private set; }

        public int meshCount => m_meshes?.Count ?? 0;

        /// <summary>It has meshes, and a clip was started.</summary>
        public bool isReady => meshCount > 0 && m_animationIndex >= 0;

        public void Init(string[] meshNames, Color clr)
        {
            ClearCurrentAnim();
            animationDataSet = null;
            m_meshes = EntityAdminUtil.Cache.Get<List<MeshInstance?>>();
            m_meshes.Clear();
            foreach (var name in meshNames)
            {
                m_meshes.Add(null);
                if (FactoryInstanced.Instance.Create(name) is not { } mesh) continue;
                var instance = m_meshes[^1] = EntityAdminUtil.Cache.Get<MeshInstance>();
                instance.Init(mesh, clr);
                animationDataSet ??= mesh.m_animationDataSet;
                if (mesh.m_animationDataSet == animationDataSet) continue;
                DebugUtil.LogE("Error: Instanced character meshes have different animation data set!");
                OnRecycled();
                return;
            }
        }

        /// <summary>Gives the meshes back.</summary>
        public void OnRecycled()
        {
            Running?.Remove(this);
            if (m_meshes is { } meshes)
            {
                foreach (var mesh in meshes)
                {
                    mesh?.OnRecycled();
                    EntityAdminUtil.Cache.Push(mesh);
                }
                meshes.Clear();
                EntityAdminUtil.Cache.Push(meshes);
            }
            m_meshes = null;
            animationDataSet = null;
        }

        /// <summary>Null where the mesh could not be made.</summary>
        public InstancedSkinnedMesh? Mesh(int meshIndex) => At(meshIndex)?.m_mesh;

        /// <summary>A bone in the model's frame.</summary>
        public Matrix GetBoneTransform(int meshIndex, int boneIndex)
        {
            lock (gate) return At(meshIndex) is { m_mesh: { } mesh } shown ? mesh.GetBoneTransform(boneIndex, shown.drawn) : Matrix.Identity;
        }

        public int GetTurretBoneIdx() => animationDataSet?.turretBoneIdx ?? -1;

        /// <summary>Whether a bone turns with the turret.</summary>
        public bool IsBoneIdxOffspringOfMainWeapon(int boneIndex) =>
            animationDataSet?.m_isOffSpringOfMainWeapon is { } flags && (uint)boneIndex < (uint)flags.Count && flags[boneIndex] > 0f;

        /// <summary>Answers with the value set last, drawn or not.</summary>
        public Matrix GetMatrix(int meshIndex) => At(meshIndex)?.m_instance.m_matrix ?? Matrix.Identity;

        public void SetMatrix(int meshIndex, in Matrix place)
        {
            if (At(meshIndex) is { } mesh) mesh.m_instance.m_matrix = place;
        }

        public void SetTransform(int meshIndex, Vector3 position, Quaternion rotation, Vector3 scale) => SetMatrix(meshIndex, Matrix.Place(position, rotation, scale));

        /// <summary>Of all meshes.</summary>
        /// <param name="angle">In radians.</param>
        public void SetMainWeaponAngle(float angle)
        {
            for (var i = 0; i < meshCount; i++) SetMainWeaponAngle(i, angle);
        }

        /// <inheritdoc cref="SetMainWeaponAngle(float)"/>
        public void SetMainWeaponAngle(int meshIndex, float angle) => At(meshIndex)?.SetMainWeaponAngle(angle);

        /// <summary>Throws the turret off its place, in the model's frame.</summary>
        public void SetMainWeaponLocalPosOffset(Vector3 offset)
        {
            for (var i = 0; i < meshCount; i++) At(i)?.SetMainWeaponLocalPosOffset(offset);
        }

        /// <param name="amount">From 0 to 1.</param>
        public void SetGray(float amount)
        {
            for (var i = 0; i < meshCount; i++) At(i)?.SetGray(amount);
        }

        /// <summary>The light that runs over the figure; only x and y count.</summary>
        public void SetScanParam(Vector4 scan)
        {
            for (var i = 0; i < meshCount; i++) At(i)?.SetScanParam(scan);
        }

        /// <summary>Makes an enemy less colourful.</summary>
        public void SetEnemyDesaturate(bool isEnemy)
        {
            for (var i = 0; i < meshCount; i++) At(i)?.SetEnemyDesaturate(isEnemy);
        }

        public void SetMeshAlpha(float alpha)
        {
            for (var i = 0; i < meshCount; i++) At(i)?.SetAlpha(alpha);
        }

        /// <summary>Lets go of all that the mesh carries.</summary>
        public void ResetAttachment(int meshIndex) => At(meshIndex)?.m_instance.m_attachments.Clear();

        public void AddAttachment(int meshIndex, in Matrix additionalTransform, int attachmentIndex, int boneIndex) =>
            At(meshIndex)?.m_instance.m_attachments.Add(new() { m_additionalTransform = additionalTransform, m_attachmentIndex = attachmentIndex, m_boneIndex = boneIndex });

        /// <summary>Hands this frame's values to the worker, who rests meanwhile.</summary>
        internal void TakeOver()
        {
            (registered, caughtUp) = (-1, missed);
            for (var i = 0; i < meshCount; i++)
                if (m_meshes![i] is { } mesh) mesh.drawn.CopyValues(mesh.m_instance);
        }

        /// <summary>Plays on and queues the meshes to be drawn; on the worker.</summary>
        internal void Advance(float deltaTime, HashSet<InstancedSkinnedMesh> drawn)
        {
            lock (gate)
            {
                InstancedSkinnedMesh.Instance? first = null;
                for (var i = 0; i < meshCount; i++)
                {
                    if (m_meshes![i] is not { m_mesh: { } mesh } shown) continue;
                    if (first is null) m_animationFinished = Play(first = shown.drawn, deltaTime + caughtUp);
                    else shown.drawn.CopyAnimationInfo(first);
                    drawn.Add(mesh);
                    mesh.DrawInstance(shown.drawn);
                }
                if (first is null) m_animationFinished = true;
            }
        }

        MeshInstance? At(int meshIndex) => (uint)meshIndex < (uint)meshCount ? m_meshes![meshIndex] : null;
    }
}
