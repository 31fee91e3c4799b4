using System.Runtime.InteropServices;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// Draws the figures of a frame. The worker thread queues them and prepares the values for the shader, and then the main thread draws them
/// in batches.
/// </summary>
public sealed partial class InstancedSkinnedMesh
{
    /// <summary>
    /// How many times larger than a figure the area of its shadow can be, and the opacity below which a fading figure has no shadow.
    /// </summary>
    const float ShadowReach = 2f, Faint = 0.5f;

    readonly Lock gate = new();
    readonly List<Instance> m_drawList = [];
    readonly List<Matrix> m_matrices = new(4);
    readonly List<Vector4> m_parameters0 = new(4), m_parameters1 = new(4), m_parameters2 = new(4), m_parameters3 = new(4), m_parameterColors = new(4);

    /// <summary>Queues a figure for this frame. Called on the worker thread.</summary>
    public void DrawInstance(Instance instance)
    {
        lock (gate) m_drawList.Add(instance);
    }

    /// <summary>Prepares the shader values of all queued figures and empties the queue. Called on the worker thread.</summary>
    public void ThreadUpdate()
    {
        lock (gate)
        {
            if (m_drawList.Count == 0) return;
            UpdateInstanced(m_drawList);
            m_drawList.Clear();
        }
    }

    void UpdateInstanced(List<Instance> instances)
    {
        if (m_animationDataSet is not { } data || m_renderMesh is null || m_material is null) return;
        try
        {
            foreach (var instance in instances)
            {
                Vector2 from = data.GetFrameData(instance.m_idxAnimation0, instance.m_currentFrame0), to = data.GetFrameData(instance.m_idxAnimation1, instance.m_currentFrame1);
                AddDrawInstance(instance.m_matrix, new(from, to.X, to.Y), new(instance.m_interpulationFactor, instance.m_gray, 0f, 0f),
                    new(instance.mainWeaponAngle, instance.mainWeaponLocalPosOffset.X, instance.mainWeaponLocalPosOffset.Y, instance.mainWeaponLocalPosOffset.Z),
                    instance.m_parameters_3, instance.m_color);
                foreach (ref var carried in CollectionsMarshal.AsSpan(instance.m_attachments))
                {
                    if (carried.m_boneIndex < 0 || (uint)carried.m_attachmentIndex >= (uint)m_attachments.Length) continue;
                    carried.m_localMatrix = GetBoneTransform(carried.m_boneIndex, instance);
                    m_attachments[carried.m_attachmentIndex].AddInstance(instance.m_matrix * (carried.m_localMatrix * carried.m_additionalTransform));
                }
            }
        }
        catch (Exception exception)
        {
            DebugUtil.LogE($"UpdateInstanced Error: [{data.m_animationData.FirstOrDefault()?.m_name}] with Msg: {exception.Message}.");
        }
    }

    void AddDrawInstance(in Matrix place, Vector4 parameters0, Vector4 parameters1, Vector4 parameters2, Vector4 parameters3, Vector4 color)
    {
        m_matrices.Add(place);
        m_parameters0.Add(parameters0);
        m_parameters1.Add(parameters1);
        m_parameters2.Add(parameters2);
        m_parameters3.Add(parameters3);
        m_parameterColors.Add(color);
    }

    /// <summary>Draws the prepared figures with their shadows and attachments. Called on the main thread.</summary>
    public void DrawCall()
    {
        lock (gate)
        {
            if (m_matrices.Count > 0 && m_renderMesh != null && m_material != null)
            {
                DrawFigures(m_renderMesh, m_material);
                PrepareShadow();
                if (FastShadowManager.Existing is { shadowCB: { } commands } shadows && m_shadowMaterial != null) DrawShadows(shadows, commands, m_renderMesh, m_shadowMaterial);
            }
            m_matrices.Clear();
            m_parameters0.Clear();
            m_parameters1.Clear();
            m_parameters2.Clear();
            m_parameters3.Clear();
            m_parameterColors.Clear();
            foreach (var attachment in m_attachments) attachment.DrawCall();
        }
    }

    /// <summary>
    /// Draws the figures that a camera sees. Figures far outside of the screen also take part in a battle, so they are skipped here.
    /// </summary>
    void DrawFigures(Mesh mesh, Material material)
    {
        var shared = cacheRenderProperty;
        var block = shared.matProps;
        block.Clear();
        if (FactoryInstanced.Instance.isNormalEnabled && m_normalTex?.GetTarget<Texture>() is { } relief) block.SetTexture(UnitShader.Normal, relief);
        var reach = FigureSight.ReachOf(mesh);
        var count = 0;
        for (var i = 0; i < m_matrices.Count; i++)
        {
            var turret = m_parameters2[i];
            if (!FigureSight.Sees(m_matrices[i], reach + new Vector3(turret.Y, turret.Z, turret.W).Length())) continue;
            shared.matrices[count] = m_matrices[i];
            shared.parameters0[count] = m_parameters0[i];
            shared.parameters1[count] = m_parameters1[i];
            shared.parameters2[count] = turret;
            shared.parameters3[count] = m_parameters3[i];
            shared.parameterColors[count] = m_parameterColors[i];
            if (++count == MAX_INSTANCED_COUNT) Draw();
        }
        if (count > 0) Draw();

        void Draw()
        {
            shared.SetPoses(count);
            block.SetVectors(UnitShader.InstanceParam3, shared.parameters3.AsSpan(0, count));
            block.SetVectors(UnitShader.InstanceColor, shared.parameterColors.AsSpan(0, count));
            Graphics.DrawInstances(mesh, shared.matrices.AsSpan(0, count), material, block);
            count = 0;
        }
    }

    /// <summary>Adds the shadows of the figures to the commands of the shadow manager.</summary>
    void DrawShadows(FastShadowManager shadows, CommandBuffer commands, Mesh mesh, Material material)
    {
        var shared = cacheRenderProperty;
        shared.matProps.Clear();
        var reach = FigureSight.ReachOf(mesh) * ShadowReach;
        var count = 0;
        for (var i = 0; i < m_matrices.Count; i++)
        {
            if (m_parameterColors[i].W < Faint || !shadows.CanCastShadow(m_matrices[i].Translation)) continue;
            var turret = m_parameters2[i];
            if (!FigureSight.Sees(m_matrices[i], reach + new Vector3(turret.Y, turret.Z, turret.W).Length())) continue;
            shared.matrices[count] = m_matrices[i];
            shared.parameters0[count] = m_parameters0[i];
            shared.parameters1[count] = m_parameters1[i];
            shared.parameters2[count] = turret;
            if (++count == MAX_INSTANCED_COUNT) Draw();
        }
        if (count > 0) Draw();

        void Draw()
        {
            shared.SetPoses(count);
            commands.DrawInstances(mesh, shared.matrices.AsSpan(0, count), material, pass: 0, block: shared.matProps);
            count = 0;
        }
    }
}
