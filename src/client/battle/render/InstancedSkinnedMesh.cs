using Trelm.Content;

namespace Trelm.Battle;

/// <summary>An animated mesh that is drawn many times at once. It collects the figures of a frame on the worker and draws them on the main thread.</summary>
public sealed partial class InstancedSkinnedMesh : Component
{
    /// <summary>The most figures of one draw call.</summary>
    public const int MAX_INSTANCED_COUNT = 128;

    /// <summary>Through these all meshes hand their figures over.</summary>
    public static readonly RenderProperty cacheRenderProperty = new();

    public Material? m_material;

    /// <summary>Made here, from that of the shadow manager.</summary>
    [NonSerialized] public Material? m_shadowMaterial;
    public ObjectSoftLinker? m_normalTex;
    public GameObject? m_originalModel;
    public AnimationDataSet? m_animationDataSet;

    /// <summary>Rigid meshes that figures can carry on their bones.</summary>
    public Attachment[] m_attachments = [];
    public Mesh? m_renderMesh;

    /// <summary>Under which it is known; that of the model where it is empty.</summary>
    public string m_name = "";

    public string name
    {
        get
        {
            if (m_name == "" && m_originalModel != null) m_name = m_originalModel.Name;
            return m_name;
        }
        set => m_name = value;
    }

    protected override void OnCreated() => Init();

    /// <summary>Registers the mesh and prepares its materials, also where the component never stood in a scene.</summary>
    public void Init()
    {
        FactoryInstanced.Instance.AddMesh(name, this);
        m_drawList.EnsureCapacity(MAX_INSTANCED_COUNT);
        if (m_material == null || m_animationDataSet == null) return;
        SetBones(m_material, m_animationDataSet);
        PrepareShadow();
    }

    /// <summary>-1 for an unknown name.</summary>
    public int GetBoneIndex(string boneName) => m_animationDataSet?.GetBoneIndex(boneName) ?? -1;

    /// <summary>A bone in the model's frame, as the figure holds it now.</summary>
    public Matrix GetBoneTransform(int bone, Instance instance)
    {
        if (m_animationDataSet is not { } data) return Matrix.Identity;
        data.GetBoneTransform(bone, instance.m_idxAnimation0, instance.m_currentFrame0, instance.m_idxAnimation1, instance.m_currentFrame1,
            instance.m_interpulationFactor, out var position, out var rotation);
        return Matrix.Place(position, rotation, Vector3.One) * data.GetInvBindPose(bone);
    }

    static void SetBones(Material material, AnimationDataSet data)
    {
        if (data.animationTexture is { } texture && texture != null) material.SetTexture(UnitShader.AnimationTex, texture);
        material.SetVector(UnitShader.MainBindPos, new(data.mainWeaponBindPos, 0f));
        var turn = data.mainWeaponBindRot;
        material.SetVector(UnitShader.MainBindRot, new(turn.X, turn.Y, turn.Z, turn.W));
    }

    /// <summary>The shadows of a scene may come later than its figures.</summary>
    void PrepareShadow()
    {
        if (m_shadowMaterial != null || FastShadowManager.Existing?.shadowInstancedSkinnedMaterial is not { } pattern || pattern == null) return;
        m_shadowMaterial = new(pattern);
        m_shadowMaterial.SetKeyword(UnitShader.DoRotateBones, m_material!.IsKeywordEnabled(UnitShader.DoRotateBones));
        SetBones(m_shadowMaterial, m_animationDataSet!);
    }
}
