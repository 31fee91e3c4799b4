using Trelm.Content;

namespace Trelm.Battle;

/// <summary>
/// An animated mesh that is drawn for many figures at once. The worker thread collects the figures of a frame, and the main thread draws
/// them.
/// </summary>
public sealed partial class InstancedSkinnedMesh : Component
{
    /// <summary>Maximum number of figures in one draw call.</summary>
    public const int MAX_INSTANCED_COUNT = 128;

    /// <summary>
    /// Arrays that hold the values of one draw call. Only the main thread draws, one mesh after another, so all meshes share these arrays.
    /// </summary>
    public static readonly RenderProperty cacheRenderProperty = new();

    public Material? m_material;

    /// <summary>A copy of the shadow manager's material, which also has the animation texture of this mesh.</summary>
    [NonSerialized] public Material? m_shadowMaterial;

    /// <summary>The normal map, which is loaded only at higher quality levels.</summary>
    public ObjectSoftLinker? m_normalTex;

    /// <summary>The model from which this mesh was made.</summary>
    public GameObject? m_originalModel;

    /// <summary>The bones and baked animation clips of the mesh.</summary>
    public AnimationDataSet? m_animationDataSet;

    /// <summary>Rigid meshes that the figures can carry on their bones.</summary>
    public Attachment[] m_attachments = [];
    public Mesh? m_renderMesh;

    /// <summary>Name under which the mesh is registered. If it is empty, the name of the original model is used.</summary>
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

    /// <summary>
    /// Registers the mesh and prepares its materials. <see cref="FactoryInstanced"/> calls this for templates, because
    /// <see cref="OnCreated"/> is only called for objects in a scene.
    /// </summary>
    public void Init()
    {
        FactoryInstanced.Instance.AddMesh(name, this);
        m_drawList.EnsureCapacity(MAX_INSTANCED_COUNT);
        if (m_material == null || m_animationDataSet == null) return;
        SetBones(m_material, m_animationDataSet);
        PrepareShadow();
    }

    /// <summary>Returns the index of a bone, or -1 when the name is unknown.</summary>
    public int GetBoneIndex(string boneName) => m_animationDataSet?.GetBoneIndex(boneName) ?? -1;

    /// <summary>Returns the transform of a bone in the space of the model, in the current pose of a figure.</summary>
    public Matrix GetBoneTransform(int bone, Instance instance)
    {
        if (m_animationDataSet is not { } data) return Matrix.Identity;
        data.GetBoneTransform(
            bone,
            instance.m_idxAnimation0, instance.m_currentFrame0,
            instance.m_idxAnimation1, instance.m_currentFrame1,
            instance.m_interpulationFactor,
            out var position, out var rotation);
        // The baked poses are made for the vertices of the mesh: they first apply the bind pose, which takes a vertex from the space of the
        // model to that of the bone. Undo this step to get the transform of the bone itself.
        return Matrix.Place(position, rotation, Vector3.One) * data.GetInvBindPose(bone);
    }

    /// <summary>Passes the animation texture and the place of the turret's bone to a material.</summary>
    static void SetBones(Material material, AnimationDataSet data)
    {
        var texture = data.animationTexture;
        if (texture != null) material.SetTexture(UnitShader.AnimationTex, texture);
        material.SetVector(UnitShader.MainBindPos, new(data.mainWeaponBindPos, 0f));
        var rotation = data.mainWeaponBindRot;
        material.SetVector(UnitShader.MainBindRot, new(rotation.X, rotation.Y, rotation.Z, rotation.W));
    }

    /// <summary>
    /// Creates the material for shadows, if it does not exist yet. This needs the shadow manager of the scene, which may be created after
    /// the first figures. So this method is called again before each drawing.
    /// </summary>
    void PrepareShadow()
    {
        if (m_shadowMaterial != null) return;
        var originalMaterial = FastShadowManager.Existing?.shadowInstancedSkinnedMaterial;
        if (originalMaterial == null) return;
        m_shadowMaterial = new(originalMaterial);
        m_shadowMaterial.SetKeyword(UnitShader.DoRotateBones, m_material!.IsKeywordEnabled(UnitShader.DoRotateBones));
        SetBones(m_shadowMaterial, m_animationDataSet!);
    }
}
