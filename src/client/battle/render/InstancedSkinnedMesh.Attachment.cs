namespace Trelm.Battle;

public sealed partial class InstancedSkinnedMesh
{
    /// <summary>A rigid mesh that figures carry on their bones. Its instances are collected first and then drawn together.</summary>
    public sealed class Attachment
    {
        readonly List<Matrix> m_instance = new(2);

        public Mesh? m_mesh;
        public Material? m_material;

        public void AddInstance(in Matrix place) => m_instance.Add(place);
        public void Clear() => m_instance.Clear();

        public void DrawCall()
        {
            if (m_instance.Count > 0 && m_mesh != null && m_material != null)
            {
                Draw(null, m_material);
                if (FastShadowManager.Existing is { shadowMaterial: { } flat } shadows && flat != null) Draw(shadows, flat);
            }
            Clear();
        }

        /// <param name="shadows">
        /// Receives the shadows of the instances that are near enough to the camera. When null, the meshes themselves are drawn.
        /// </param>
        void Draw(FastShadowManager? shadows, Material material)
        {
            var places = cacheRenderProperty.matrices;
            var count = 0;
            for (var i = 0; i < m_instance.Count; i++)
            {
                if (shadows is null || shadows.CanCastShadow(m_instance[i].Translation)) places[count++] = m_instance[i];
                if (count < MAX_INSTANCED_COUNT && i < m_instance.Count - 1) continue;
                if (shadows is null) Graphics.DrawInstances(m_mesh!, places.AsSpan(0, count), material);
                else shadows.shadowCB?.DrawInstances(m_mesh!, places.AsSpan(0, count), material, pass: 0);
                count = 0;
            }
        }
    }
}
