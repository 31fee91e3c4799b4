using Trelm.Foundation;

namespace Trelm.Battle;

public sealed partial class InstancedThread
{
    /// <summary>The animated meshes of one figure, such as the hull and the turret of a tank. They all play the same clip.</summary>
    public partial class Character
    {
        /// <summary>Protects the state of the animation, which both threads use.</summary>
        readonly Lock gate = new();

        /// <summary>The meshes of the figure. An element is null when its mesh could not be created.</summary>
        internal List<MeshInstance?>? m_meshes;

        /// <summary>Index in the list of figures for this frame, or -1 when the figure is not registered.</summary>
        internal int registered = -1;

        /// <summary>
        /// Seconds before this frame in which the figure was not animated. Its clips are advanced by this additional time. The main thread
        /// sets this value.
        /// </summary>
        internal float missedTime;

        /// <summary>
        /// The worker thread's copy of <see cref="missedTime"/>, which the main thread can change while the worker thread is running.
        /// </summary>
        float missedTimeOfJob;

        /// <summary>The bones and clips that all meshes of the figure share, or null when it has no mesh.</summary>
        public AnimationDataSet? animationDataSet { get; private set; }

        public int meshCount => m_meshes?.Count ?? 0;

        /// <summary>True when the figure has meshes and a clip has been started.</summary>
        public bool isReady => meshCount > 0 && m_animationIndex >= 0;

        /// <summary>Loads the meshes of the figure. All of them must have the same bones and clips.</summary>
        /// <param name="clr">The tint of the figure.</param>
        public void Init(string[] meshNames, Color clr)
        {
            ClearCurrentAnim();
            animationDataSet = null;
            m_meshes = EntityAdminUtil.Cache.Get<List<MeshInstance?>>();
            m_meshes.Clear();
            foreach (var name in meshNames)
            {
                // A mesh that cannot be created leaves this null, so that the others keep their indices.
                m_meshes.Add(null);
                if (FactoryInstanced.Instance.Create(name) is not { } mesh) continue;
                var instance = EntityAdminUtil.Cache.Get<MeshInstance>();
                m_meshes[^1] = instance;
                instance.Init(mesh, clr);
                animationDataSet ??= mesh.m_animationDataSet;
                if (mesh.m_animationDataSet == animationDataSet) continue;
                DebugUtil.LogE("Error: Instanced character meshes have different animation data set!");
                OnRecycled();
                return;
            }
        }

        /// <summary>Stops the animation of the figure and releases its meshes.</summary>
        public void OnRecycled()
        {
            // Do this first, because the worker thread may still be using the meshes.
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

        /// <summary>Returns a mesh, or null when it could not be created.</summary>
        public InstancedSkinnedMesh? Mesh(int meshIndex) => MeshAt(meshIndex)?.m_mesh;

        /// <summary>
        /// Returns the transform of a bone in the space of the model, in the pose that the worker thread has computed last.
        /// </summary>
        public Matrix GetBoneTransform(int meshIndex, int boneIndex)
        {
            lock (gate)
            {
                if (MeshAt(meshIndex) is not { m_mesh: { } mesh } instance) return Matrix.Identity;
                return mesh.GetBoneTransform(boneIndex, instance.drawn);
            }
        }

        public int GetTurretBoneIdx() => animationDataSet?.turretBoneIdx ?? -1;

        /// <summary>Returns whether a bone turns with the turret.</summary>
        public bool IsBoneIdxOffspringOfMainWeapon(int boneIndex) =>
            animationDataSet?.m_isOffSpringOfMainWeapon is { } flags && (uint)boneIndex < (uint)flags.Count && flags[boneIndex] > 0f;

        /// <summary>Returns the transform that was set last, even if the mesh has not been drawn there yet.</summary>
        public Matrix GetMatrix(int meshIndex) => MeshAt(meshIndex)?.m_instance.m_matrix ?? Matrix.Identity;

        public void SetMatrix(int meshIndex, in Matrix place)
        {
            if (MeshAt(meshIndex) is { } mesh) mesh.m_instance.m_matrix = place;
        }

        public void SetTransform(int meshIndex, Vector3 position, Quaternion rotation, Vector3 scale) =>
            SetMatrix(meshIndex, Matrix.Place(position, rotation, scale));

        /// <summary>Rotates the turret in all meshes.</summary>
        /// <param name="angle">Angle in radians.</param>
        public void SetMainWeaponAngle(float angle)
        {
            for (var i = 0; i < meshCount; i++) SetMainWeaponAngle(i, angle);
        }

        /// <summary>Rotates the turret in one mesh.</summary>
        /// <param name="angle">Angle in radians.</param>
        public void SetMainWeaponAngle(int meshIndex, float angle) => MeshAt(meshIndex)?.SetMainWeaponAngle(angle);

        /// <summary>Moves the turret away from its place, as an explosion does. The offset is in the space of the model.</summary>
        public void SetMainWeaponLocalPosOffset(Vector3 offset)
        {
            for (var i = 0; i < meshCount; i++) MeshAt(i)?.SetMainWeaponLocalPosOffset(offset);
        }

        /// <param name="amount">How grey the figure becomes, from 0 (normal colours) to 1.</param>
        public void SetGray(float amount)
        {
            for (var i = 0; i < meshCount; i++) MeshAt(i)?.SetGray(amount);
        }

        /// <summary>Sets the band of light that rises over the figure.</summary>
        /// <param name="scan">
        /// X shifts the movement of the band in time. Y is 0 for no band, 1 for that of a level-up and 2 for that of a recovery. Z and W
        /// are not used.
        /// </param>
        public void SetScanParam(Vector4 scan)
        {
            for (var i = 0; i < meshCount; i++) MeshAt(i)?.SetScanParam(scan);
        }

        /// <summary>Selects whether the figure is drawn with the weaker colours of an enemy.</summary>
        public void SetEnemyDesaturate(bool isEnemy)
        {
            for (var i = 0; i < meshCount; i++) MeshAt(i)?.SetEnemyDesaturate(isEnemy);
        }

        /// <summary>Sets the opacity of the figure, from 0 to 1.</summary>
        public void SetMeshAlpha(float alpha)
        {
            for (var i = 0; i < meshCount; i++) MeshAt(i)?.SetAlpha(alpha);
        }

        /// <summary>Removes all attachments from a mesh.</summary>
        public void ResetAttachment(int meshIndex) => MeshAt(meshIndex)?.m_instance.m_attachments.Clear();

        /// <summary>Makes a mesh of the figure carry a rigid mesh on one of its bones.</summary>
        /// <param name="additionalTransform">The transform of the rigid mesh, relative to the bone.</param>
        /// <param name="attachmentIndex">Index of the rigid mesh in <see cref="InstancedSkinnedMesh.m_attachments"/>.</param>
        public void AddAttachment(int meshIndex, in Matrix additionalTransform, int attachmentIndex, int boneIndex)
        {
            MeshAt(meshIndex)?.m_instance.m_attachments.Add(new()
            {
                m_additionalTransform = additionalTransform,
                m_attachmentIndex = attachmentIndex,
                m_boneIndex = boneIndex,
            });
        }

        /// <summary>Copies the values of this frame for the worker thread. Called while no job is running.</summary>
        internal void TakeOver()
        {
            // The list for the next frame starts empty, so the figure has to be registered again.
            registered = -1;
            // The main thread can change missedTime for the next frame while the worker thread still animates this one.
            missedTimeOfJob = missedTime;
            for (var i = 0; i < meshCount; i++)
                if (m_meshes![i] is { } mesh) mesh.drawn.CopyValues(mesh.m_instance);
        }

        /// <summary>Advances the animation and queues the meshes for drawing. Called on the worker thread.</summary>
        /// <param name="drawn">Receives the meshes that have something to draw.</param>
        internal void Advance(float deltaTime, HashSet<InstancedSkinnedMesh> drawn)
        {
            lock (gate)
            {
                // Only the first mesh plays the clips. The others copy its poses.
                InstancedSkinnedMesh.Instance? first = null;
                for (var i = 0; i < meshCount; i++)
                {
                    if (m_meshes![i] is not { m_mesh: { } mesh } instance) continue;
                    if (first is null)
                    {
                        first = instance.drawn;
                        // Also play the time before this frame in which the figure was not animated.
                        m_animationFinished = Play(first, deltaTime + missedTimeOfJob);
                    }
                    else instance.drawn.CopyAnimationInfo(first);
                    drawn.Add(mesh);
                    mesh.DrawInstance(instance.drawn);
                }
                // A figure without meshes has no clip that could end, so report the end at once. States of the figure may wait for it.
                if (first is null) m_animationFinished = true;
            }
        }

        /// <summary>Returns a mesh, or null when the index is invalid or the mesh could not be created.</summary>
        MeshInstance? MeshAt(int meshIndex) => (uint)meshIndex < (uint)meshCount ? m_meshes![meshIndex] : null;
    }
}
