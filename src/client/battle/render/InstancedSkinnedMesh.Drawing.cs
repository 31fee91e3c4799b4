using System.Runtime.InteropServices;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// Draws all figures that use this mesh. For each frame, the worker thread collects the figures and prepares their values for the shader.
/// Then the main thread draws them in batches.
/// </summary>
public sealed partial class InstancedSkinnedMesh
{
    /// <summary>How far a shadow reaches from the origin of its figure, as a multiple of the reach of the figure's mesh.</summary>
    const float ShadowReach = 2f;

    /// <summary>Opacity below which a fading figure has no shadow.</summary>
    const float LeastShadowOpacity = 0.5f;

    /// <summary>Protects the following lists, which the main thread and the worker thread use.</summary>
    readonly Lock gate = new();

    /// <summary>The figures of this frame whose shader values are not prepared yet.</summary>
    readonly List<Instance> m_drawList = [];

    // The prepared values, with one element per figure in each list. UnitShader describes the parameters.

    readonly List<Matrix> m_matrices = new(4);
    readonly List<Vector4> m_parameters0 = new(4);
    readonly List<Vector4> m_parameters1 = new(4);
    readonly List<Vector4> m_parameters2 = new(4);
    readonly List<Vector4> m_parameters3 = new(4);
    readonly List<Vector4> m_parameterColors = new(4);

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

    /// <summary>
    /// Prepares the shader values of the given figures. Also tells each <see cref="Attachment"/> where it has to be drawn: on the bones of
    /// all figures that carry it.
    /// </summary>
    void UpdateInstanced(List<Instance> instances)
    {
        if (m_animationDataSet is not { } data || m_renderMesh is null || m_material is null) return;
        try
        {
            foreach (var instance in instances)
            {
                var firstPose = data.GetFrameData(instance.m_idxAnimation0, instance.m_currentFrame0);
                var secondPose = data.GetFrameData(instance.m_idxAnimation1, instance.m_currentFrame1);
                // UnitShader describes what each component of the parameters means.
                var turretOffset = instance.mainWeaponLocalPosOffset;
                AddDrawInstance(
                    instance.m_matrix,
                    parameters0: new(firstPose.X, firstPose.Y, secondPose.X, secondPose.Y),
                    parameters1: new(instance.m_interpulationFactor, instance.m_gray, 0f, 0f),
                    parameters2: new(instance.mainWeaponAngle, turretOffset.X, turretOffset.Y, turretOffset.Z),
                    parameters3: instance.m_parameters_3,
                    color: instance.m_color);
                foreach (ref var attachment in CollectionsMarshal.AsSpan(instance.m_attachments))
                {
                    var hasBoneAndMesh = attachment.m_boneIndex >= 0 && (uint)attachment.m_attachmentIndex < (uint)m_attachments.Length;
                    if (!hasBoneAndMesh) continue;
                    attachment.m_localMatrix = GetBoneTransform(attachment.m_boneIndex, instance);
                    var placeInModel = attachment.m_localMatrix * attachment.m_additionalTransform;
                    m_attachments[attachment.m_attachmentIndex].AddInstance(instance.m_matrix * placeInModel);
                }
            }
        }
        catch (Exception exception)
        {
            DebugUtil.LogE($"UpdateInstanced Error: [{data.m_animationData.FirstOrDefault()?.m_name}] with Msg: {exception.Message}.");
        }
    }

    /// <summary>Adds the shader values of one figure to the lists for the main thread.</summary>
    void AddDrawInstance(in Matrix place, Vector4 parameters0, Vector4 parameters1, Vector4 parameters2, Vector4 parameters3, Vector4 color)
    {
        m_matrices.Add(place);
        m_parameters0.Add(parameters0);
        m_parameters1.Add(parameters1);
        m_parameters2.Add(parameters2);
        m_parameters3.Add(parameters3);
        m_parameterColors.Add(color);
    }

    /// <summary>
    /// Draws the prepared figures with their shadows and attachments, and clears the lists for the next frame. Called on the main thread.
    /// </summary>
    public void DrawCall()
    {
        lock (gate)
        {
            if (m_matrices.Count > 0 && m_renderMesh != null && m_material != null)
            {
                DrawFigures(m_renderMesh, m_material);
                // The shadow manager may be newer than this mesh, so the material for shadows may still be missing.
                PrepareShadow();
                if (FastShadowManager.Existing is { shadowCB: { } commands } shadows && m_shadowMaterial != null)
                    DrawShadows(shadows, commands, m_renderMesh, m_shadowMaterial);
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
    /// Draws the figures that a camera sees. A battle can be much larger than the screen, so this leaves out many of them.
    /// </summary>
    void DrawFigures(Mesh mesh, Material material)
    {
        var batch = cacheRenderProperty;
        var block = batch.matProps;
        block.Clear();
        if (FactoryInstanced.Instance.isNormalEnabled && m_normalTex?.GetTarget<Texture>() is { } normalMap)
            block.SetTexture(UnitShader.Normal, normalMap);
        var reach = FigureSight.ReachOf(mesh);
        var count = 0;
        for (var i = 0; i < m_matrices.Count; i++)
        {
            if (!IsInView(i, reach)) continue;
            batch.matrices[count] = m_matrices[i];
            batch.parameters0[count] = m_parameters0[i];
            batch.parameters1[count] = m_parameters1[i];
            batch.parameters2[count] = m_parameters2[i];
            batch.parameters3[count] = m_parameters3[i];
            batch.parameterColors[count] = m_parameterColors[i];
            count++;
            if (count == MAX_INSTANCED_COUNT) DrawBatch();
        }
        if (count > 0) DrawBatch();

        // Draws the figures that have been copied to the batch so far, and empties it.
        void DrawBatch()
        {
            // SetPoses passes the values that both the figure and its shadow need. Only the figure needs the other two.
            batch.SetPoses(count);
            block.SetVectors(UnitShader.InstanceParam3, batch.parameters3.AsSpan(0, count));
            block.SetVectors(UnitShader.InstanceColor, batch.parameterColors.AsSpan(0, count));
            Graphics.DrawInstances(mesh, batch.matrices.AsSpan(0, count), material, block);
            count = 0;
        }
    }

    /// <summary>Adds the shadows of the figures to the commands of the shadow manager. Faint and distant figures have no shadows.</summary>
    void DrawShadows(FastShadowManager shadows, CommandBuffer commands, Mesh mesh, Material material)
    {
        var batch = cacheRenderProperty;
        batch.matProps.Clear();
        var reach = FigureSight.ReachOf(mesh) * ShadowReach;
        var count = 0;
        for (var i = 0; i < m_matrices.Count; i++)
        {
            var opacity = m_parameterColors[i].W;
            if (opacity < LeastShadowOpacity || !shadows.CanCastShadow(m_matrices[i].Translation)) continue;
            if (!IsInView(i, reach)) continue;
            batch.matrices[count] = m_matrices[i];
            batch.parameters0[count] = m_parameters0[i];
            batch.parameters1[count] = m_parameters1[i];
            batch.parameters2[count] = m_parameters2[i];
            count++;
            if (count == MAX_INSTANCED_COUNT) DrawBatch();
        }
        if (count > 0) DrawBatch();

        // Adds the command for the shadows that have been copied to the batch so far, and empties it.
        void DrawBatch()
        {
            batch.SetPoses(count);
            commands.DrawInstances(mesh, batch.matrices.AsSpan(0, count), material, pass: 0, block: batch.matProps);
            count = 0;
        }
    }

    /// <summary>Returns true when a camera sees a figure or its turret, which an explosion may have thrown away from it.</summary>
    /// <param name="figure">Index of the figure in the lists.</param>
    /// <param name="reach">The largest distance between the origin of the figure and any of its points.</param>
    bool IsInView(int figure, float reach)
    {
        // X is the rotation of the turret. The other components are its offset.
        var turret = m_parameters2[figure];
        var turretDistance = new Vector3(turret.Y, turret.Z, turret.W).Length();
        return FigureSight.Sees(m_matrices[figure], reach + turretDistance);
    }
}
