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
        get => m_name;
        set => m_name = value;
    }

    /// <summary>Registers the mesh and prepares its materials, also where the component never stood in a scene.</summary>
    public void Init() { }

    /// <summary>Takes a figure for this frame; on the worker.</summary>
    public void DrawInstance(Instance instance) { }

    /// <summary>Turns the figures of this frame into what the shader reads; on the worker.</summary>
    public void ThreadUpdate() { }

    /// <summary>Draws what the worker prepared; on the main thread.</summary>
    public void DrawCall() { }

    /// <summary>-1 for an unknown name.</summary>
    public int GetBoneIndex(string boneName) => m_animationDataSet?.GetBoneIndex(boneName) ?? -1;

    /// <summary>A bone in the model's frame, as the figure holds it now.</summary>
    public Matrix GetBoneTransform(int bone, Instance instance) => Matrix.Identity;
}
