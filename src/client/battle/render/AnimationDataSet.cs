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

    /// <summary>The texture's pixels, for the worker too: nothing is read back from the graphics card.</summary>
    byte[] m_texels = [];
    int m_textureWidth;

    public Texture2D? animationTexture => m_animationTexture;
    public int animationCount => m_animationData.Length;

    protected override void OnCreated() => Init();

    /// <summary>Takes the poses from the texture, also where the component never stood in a scene.</summary>
    public void Init()
    {
        if (m_animationTexture == null || m_textureWidth == m_animationTexture.Width) return;
        m_texels = m_animationTexture.Pixels.ToArray();
        m_textureWidth = m_animationTexture.Width;
    }

    public AnimationData? GetAnimationData(int index)
    {
        if ((uint)index < (uint)m_animationData.Length) return m_animationData[index];
        DebugUtil.LogE($"GetAnimationData Error------------- index={index} len={m_animationData.Length}");
        return null;
    }

    public int GetFrameCount(int clip) => GetAnimationData(clip)?.m_frames.Length ?? 0;

    /// <summary>Column and row at which a pose begins.</summary>
    public Vector2 GetFrameData(int clip, int frame) => m_animationData[clip].m_frames[frame].m_animationTextureCoords;

    public Color GetPixel(int x, int y)
    {
        var texel = m_texels.AsSpan((x + y * m_textureWidth) * 4, 4);
        return new(texel[0] / 255f, texel[1] / 255f, texel[2] / 255f, texel[3] / 255f);
    }

    public void GetBoneFrameTransform(int bone, int clip, int frame, out Vector3 position, out Quaternion rotation)
    {
        var frames = m_animationData[clip].m_frames;
        var start = frames[Math.Min(frame, frames.Length - 1)].m_animationTextureCoords;
        int x = (int)(start.X + 0.1f) + PixelsPerBone * bone, y = (int)(start.Y + 0.1f);
        DecodeFrame(GetPixel(x, y), GetPixel(x + 1, y), GetPixel(x + 2, y), GetPixel(x + 3, y), out position, out rotation);
    }

    /// <summary>A bone between two poses.</summary>
    public void GetBoneTransform(int bone, int clip0, int frame0, int clip1, int frame1, float factor, out Vector3 position, out Quaternion rotation)
    {
        GetBoneFrameTransform(bone, clip0, frame0, out var position0, out var rotation0);
        GetBoneFrameTransform(bone, clip1, frame1, out var position1, out var rotation1);
        position = Vector3.Lerp(position0, position1, factor);
        rotation = NormalizeQuaternion(Quaternion.Slerp(rotation0, rotation1, factor));
    }

    public Matrix GetBindPose(int bone) => m_bindPoses[bone];
    public Matrix GetInvBindPose(int bone) => m_invBindPoses[bone];

    /// <summary>Numbers by name, as templates store them.</summary>
    public sealed class DictionaryStrInt : SerializableDictionary<string, int>;
}
