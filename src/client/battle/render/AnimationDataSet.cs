using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// The bones and animation clips of a unit's model. The clips are baked into a texture: for each frame, it stores the pose of all bones as
/// colours, with four pixels per bone. The shaders read the poses there, so thousands of figures can be animated in few draw calls.
/// </summary>
/// <remarks>
/// Bone 0 does not belong to the model and never moves. The bones of the renderer follow, and then <see cref="m_additionalBones"/>.
/// </remarks>
public sealed partial class AnimationDataSet : Component
{
    /// <summary>Number of frames that are baked for each second of a clip.</summary>
    public const float AniFramePerSec = 30f;

    // The following fields are set before the clips are baked.

    /// <summary>The model with its original bones and meshes.</summary>
    public GameObject? m_referenceModel;
    public AnimationClip[] m_animationClips = [];

    /// <summary>Names of nodes that do not deform the mesh but are baked like bones, such as muzzles and hooks.</summary>
    public string[] m_additionalBones = [];

    /// <summary>Size of the animation texture in pixels.</summary>
    public int m_animationTextureWidth = 256, m_animationTextureHeight = 256;

    /// <summary>Name of the turret's bone, or empty for a model without a turret.</summary>
    public string mainWeaponBoneName = "";

    // The following fields are results of the baking.

    /// <summary>Index of the turret's bone, or -1 for a model without a turret.</summary>
    public int turretBoneIdx = -1;

    /// <summary>Position of the turret's bone in the stored model, before any clip moves it.</summary>
    public Vector3 mainWeaponBindPos;

    /// <summary>Rotation of the turret's bone in the stored model, before any clip turns it.</summary>
    public Quaternion mainWeaponBindRot = Quaternion.Identity;

    /// <summary>The baked clips, in the order of <see cref="m_animationClips"/>.</summary>
    public AnimationData[] m_animationData = [];

    /// <summary>The texture that contains the poses of all frames.</summary>
    public Texture2D? m_animationTexture;

    /// <summary>The index of each bone, by its name.</summary>
    public DictionaryStrInt? m_dictBones;

    /// <summary>The index of the nearest bone above each node, by the name of the node.</summary>
    public DictionaryStrInt? m_dictParentBones;

    /// <summary>For each bone, 1 when it turns with the turret, else -1.</summary>
    public List<float> m_isOffSpringOfMainWeapon = [];

    /// <summary>
    /// For each bone, the transform from the space of the model to that of the bone in the resting pose, and its inverse.
    /// </summary>
    public Matrix[] m_bindPoses = [], m_invBindPoses = [];

    /// <summary>
    /// A copy of the texture's pixels in main memory. The main thread and the worker thread read bone poses from it without access to the
    /// graphics card.
    /// </summary>
    byte[] m_texels = [];
    int m_textureWidth;

    public Texture2D? animationTexture => m_animationTexture;
    public int animationCount => m_animationData.Length;

    protected override void OnCreated() => Init();

    /// <summary>
    /// Copies the pixels of the animation texture to main memory, where the poses of bones can be read quickly.
    /// <see cref="FactoryInstanced"/> calls this for templates, because <see cref="OnCreated"/> is only called for objects in a scene.
    /// </summary>
    public void Init()
    {
        if (m_animationTexture == null || m_textureWidth == m_animationTexture.Width) return;
        m_texels = m_animationTexture.Pixels.ToArray();
        m_textureWidth = m_animationTexture.Width;
    }

    /// <summary>Returns a baked clip. An invalid index is logged as an error, and null is returned.</summary>
    public AnimationData? GetAnimationData(int index)
    {
        if ((uint)index < (uint)m_animationData.Length) return m_animationData[index];
        DebugUtil.LogE($"GetAnimationData Error------------- index={index} len={m_animationData.Length}");
        return null;
    }

    public int GetFrameCount(int clip) => GetAnimationData(clip)?.m_frames.Length ?? 0;

    /// <summary>Returns the column and row of the texture at which the pose of a frame begins.</summary>
    public Vector2 GetFrameData(int clip, int frame) => m_animationData[clip].m_frames[frame].m_animationTextureCoords;

    /// <summary>Returns a pixel of the animation texture.</summary>
    public Color GetPixel(int x, int y)
    {
        var texel = m_texels.AsSpan((x + y * m_textureWidth) * 4, 4);
        return new(texel[0] / 255f, texel[1] / 255f, texel[2] / 255f, texel[3] / 255f);
    }

    /// <summary>Reads the position and rotation of a bone in a frame from the animation texture.</summary>
    /// <param name="frame">Index of the frame in its clip. If it is too large, the last frame is used.</param>
    public void GetBoneFrameTransform(int bone, int clip, int frame, out Vector3 position, out Quaternion rotation)
    {
        var frames = m_animationData[clip].m_frames;
        var existingFrame = Math.Min(frame, frames.Length - 1);
        var start = frames[existingFrame].m_animationTextureCoords;
        // The coordinates are stored as floats. Add a little, so that a rounding error cannot select the previous pixel.
        var x = (int)(start.X + 0.1f) + PixelsPerBone * bone;
        var y = (int)(start.Y + 0.1f);
        DecodeFrame(GetPixel(x, y), GetPixel(x + 1, y), GetPixel(x + 2, y), GetPixel(x + 3, y), out position, out rotation);
    }

    /// <summary>Returns the position and rotation of a bone between two frames, which may belong to different clips.</summary>
    /// <param name="factor">Position between the two frames: 0 for the first, 1 for the second.</param>
    public void GetBoneTransform(
        int bone, int clip0, int frame0, int clip1, int frame1, float factor, out Vector3 position, out Quaternion rotation)
    {
        GetBoneFrameTransform(bone, clip0, frame0, out var position0, out var rotation0);
        GetBoneFrameTransform(bone, clip1, frame1, out var position1, out var rotation1);
        position = Vector3.Lerp(position0, position1, factor);
        rotation = NormalizeQuaternion(Quaternion.Slerp(rotation0, rotation1, factor));
    }

    public Matrix GetBindPose(int bone) => m_bindPoses[bone];
    public Matrix GetInvBindPose(int bone) => m_invBindPoses[bone];

    /// <summary>A dictionary from names to numbers that can be stored in a template.</summary>
    public sealed class DictionaryStrInt : SerializableDictionary<string, int>;
}
