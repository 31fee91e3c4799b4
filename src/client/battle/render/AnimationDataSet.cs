using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The bones and clips of a unit's model, baked into a texture: each pixel row holds poses, four pixels a bone.</summary>
/// <remarks>Bone 0 never moves; the renderer's bones follow, then the additional ones.</remarks>
public sealed partial class AnimationDataSet : Component
{
    public const float AniFramePerSec = 30f;

    // what is baked

    public GameObject? m_referenceModel;
    public AnimationClip[] m_animationClips = [];

    /// <summary>Nodes that are no bones, but are baked like them: muzzles, hooks.</summary>
    public string[] m_additionalBones = [];
    public int m_animationTextureWidth = 256, m_animationTextureHeight = 256;

    // what was baked

    /// <summary>The turret's bone; -1 without one.</summary>
    public string mainWeaponBoneName = "";
    public int turretBoneIdx = -1;
    public Vector3 mainWeaponBindPos;
    public Quaternion mainWeaponBindRot = Quaternion.Identity;

    public AnimationData[] m_animationData = [];
    public Texture2D? m_animationTexture;

    /// <summary>Bones by name, and the nearest bone above each node.</summary>
    public DictionaryStrInt? m_dictBones, m_dictParentBones;

    /// <summary>By bone: 1 where it turns with the turret, else -1.</summary>
    public List<float> m_isOffSpringOfMainWeapon = [];
    public Matrix[] m_bindPoses = [], m_invBindPoses = [];

    public Texture2D? animationTexture => m_animationTexture;
    public int animationCount => m_animationData.Length;

    /// <summary>Takes the poses from the texture, also where the component never stood in a scene.</summary>
    public void Init() { }

    public AnimationData? GetAnimationData(int index) => null;
    public int GetFrameCount(int clip) => 0;

    /// <summary>Column and row at which a pose begins.</summary>
    public Vector2 GetFrameData(int clip, int frame) => default;

    public void GetBoneFrameTransform(int bone, int clip, int frame, out Vector3 position, out Quaternion rotation) =>
        (position, rotation) = (default, Quaternion.Identity);

    /// <summary>A bone between two poses.</summary>
    public void GetBoneTransform(int bone, int clip0, int frame0, int clip1, int frame1, float factor, out Vector3 position, out Quaternion rotation) =>
        (position, rotation) = (default, Quaternion.Identity);

    public Matrix GetBindPose(int bone) => Matrix.Identity;
    public Matrix GetInvBindPose(int bone) => Matrix.Identity;

    /// <summary>Numbers by name, as templates store them.</summary>
    public sealed class DictionaryStrInt : SerializableDictionary<string, int>;
}
