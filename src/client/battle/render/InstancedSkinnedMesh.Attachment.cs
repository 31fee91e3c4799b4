namespace Trelm.Battle;

public sealed partial class InstancedSkinnedMesh
{
    /// <summary>
    /// A rigid mesh that figures carry on their bones. It is drawn once for each figure that carries it, and all of these copies are drawn
    /// together.
    /// </summary>
    public sealed class Attachment
    {
        /// <summary>The places where this mesh is drawn in this frame, one for each figure that carries it.</summary>
        readonly List<Matrix> m_instance = new(2);

        public Mesh? m_mesh;
        public Material? m_material;

        public void AddInstance(in Matrix place) => m_instance.Add(place);
        public void Clear() => m_instance.Clear();

        /// <summary>Draws all copies and their shadows, and clears the list of their places.</summary>
        public void DrawCall()
        {
            if (m_instance.Count > 0 && m_mesh != null && m_material != null)
            {
                Draw(shadows: null, m_material);
                var shadows = FastShadowManager.Existing;
                var shadowMaterial = shadows?.shadowMaterial;
                if (shadowMaterial != null) Draw(shadows, shadowMaterial);
            }
            Clear();
        }

        /// <summary>Draws all copies, or their shadows, in batches.</summary>
        /// <param name="shadows">
        /// Null to draw the copies. Otherwise the shadows of those that are near enough to the camera are added to this manager's commands.
        /// </param>
        void Draw(FastShadowManager? shadows, Material material)
        {
            var batch = cacheRenderProperty.matrices;
            var count = 0;
            for (var i = 0; i < m_instance.Count; i++)
            {
                var isDrawn = shadows is null || shadows.CanCastShadow(m_instance[i].Translation);
                if (isDrawn) batch[count++] = m_instance[i];
                // A batch ends when it is full or when there are no more copies.
                var isBatchComplete = count >= MAX_INSTANCED_COUNT || i == m_instance.Count - 1;
                if (!isBatchComplete) continue;
                if (shadows is null) Graphics.DrawInstances(m_mesh!, batch.AsSpan(0, count), material);
                else shadows.shadowCB?.DrawInstances(m_mesh!, batch.AsSpan(0, count), material, pass: 0);
                count = 0;
            }
        }
    }
}
