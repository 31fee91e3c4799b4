using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// Bakes the animation clips of a model into the animation texture and its lookup tables. The tool that makes the unit templates runs this;
/// the game only reads the result.
/// </summary>
public sealed partial class AnimationDataSet
{
    const string FixedBoneName = "EmptyBoneIdentity";

    /// <summary>
    /// Added to the computed number of frames before it is cut to an integer. Otherwise, a rounding error could drop the last frame.
    /// </summary>
    const float FrameTolerance = 0.1f;

    /// <summary>
    /// Bakes all clips and fills every field that the template stores. All bones must have different names, and so must all nodes below
    /// their common root.
    /// </summary>
    public void CookAnimationData()
    {
        if (m_referenceModel == null || m_animationClips.Length == 0) return;
        // Copy the model to an object outside every scene, so that none of the model's components start to run.
        var stage = GameObject.Template("Bake");
        var model = GameObject.Copy(m_referenceModel, stage.Transform);
        model.Transform.SetPlace(Vector3.Zero, Quaternion.Identity);
        if (model.GetBelow<SkinnedMeshRenderer>(includeInactive: true) is { Mesh: { } mesh } renderer)
        {
            InitBoneMapping();
            Bake(model, renderer, mesh);
        }
        DestroyNow(stage);
    }

    void Bake(GameObject model, SkinnedMeshRenderer renderer, Mesh mesh)
    {
        var texture = m_animationTexture = new(m_animationTextureWidth, m_animationTextureHeight) { Filter = TextureFilter.Point, Wrap = TextureWrap.Clamp };
        m_animationData = [.. m_animationClips.Select(static _ => new AnimationData())];
        var bones = renderer.Bones;
        var additional = m_additionalBones.Select(name => FindChildRecursive(model.Transform, name)).ToArray();
        var width = PixelsPerBone * (1 + bones.Length + additional.Length);
        if (texture.Width < width)
        {
            DebugUtil.LogE($"Error: Animation texture too small for {m_referenceModel!.Name}");
            return;
        }

        Span<Color> pixels = stackalloc Color[PixelsPerBone];
        int column = 0, row = 0;
        for (var clipIndex = 0; clipIndex < m_animationClips.Length && row < texture.Height; clipIndex++)
        {
            if (m_animationClips[clipIndex] is not { } clip || clip == null)
            {
                DebugUtil.LogE($"One of animation clip is null in {Name}.");
                break;
            }
            // A clip that is shorter than one frame still gets one, so that its pose can be shown.
            var frames = new AnimationData.Frame[Math.Max(1, (int)(clip.Length * AniFramePerSec + FrameTolerance))];
            (m_animationData[clipIndex].m_name, m_animationData[clipIndex].m_frames) = (clip.Name, frames);
            var references = new Quaternion[bones.Length + additional.Length];
            Array.Fill(references, Quaternion.Identity);
            for (var frame = 0; frame < frames.Length; frame++)
            {
                if (column + width > texture.Width) (column, row) = (0, row + 1);
                if (row >= texture.Height) break;
                clip.Sample(model, (float)frame / frames.Length * clip.Length);
                frames[frame] = new(column, row);
                var toModel = model.Transform.WorldToLocal;
                pixels.Clear();
                Write(pixels, Quaternion.Identity, Vector3.Zero);
                for (var i = 0; i < bones.Length; i++)
                {
                    EncodeWeaponData(i + 1, pixels);
                    WriteBone(pixels, toModel * ((bones[i]?.LocalToWorld ?? Matrix.Identity) * mesh.BindPoses[i]), ref references[i]);
                }
                pixels[3].B = 0f;
                for (var i = 0; i < additional.Length; i++)
                    WriteBone(pixels, toModel * (additional[i]?.LocalToWorld ?? Matrix.Identity), ref references[bones.Length + i]);
            }
        }
        if (row >= texture.Height) DebugUtil.LogE($"Error: Animation texture too small for {m_referenceModel!.Name}");
        texture.Apply();

        void WriteBone(Span<Color> pixels, in Matrix pose, ref Quaternion reference) =>
            Write(pixels, reference = GetRotation(pose, reference), pose.Translation);

        void Write(Span<Color> pixels, Quaternion rotation, Vector3 position)
        {
            EncodeFrame(rotation, position, pixels);
            foreach (var pixel in pixels) texture.SetPixel(column++, row, pixel);
        }
    }

    /// <summary>
    /// Gives each bone an index and fills all tables about bones: names, parents, bind poses and the turret. The turret's position is read
    /// from the reference model as it is stored, before any clip moves it.
    /// </summary>
    public void InitBoneMapping()
    {
        var renderer = m_referenceModel == null ? null : m_referenceModel.GetBelow<SkinnedMeshRenderer>(includeInactive: true);
        var bones = renderer?.Bones ?? [];
        m_dictBones = new() { [FixedBoneName] = 0 };
        m_dictParentBones = [];
        m_bindPoses = new Matrix[1 + bones.Length + m_additionalBones.Length];
        m_invBindPoses = new Matrix[m_bindPoses.Length];
        Array.Fill(m_bindPoses, Matrix.Identity);
        Array.Fill(m_invBindPoses, Matrix.Identity);
        turretBoneIdx = -1;
        for (var i = 0; i < bones.Length; i++)
        {
            var bone = bones[i]!;
            m_dictBones.Add(bone.Name, i + 1);
            m_bindPoses[i + 1] = renderer!.Mesh!.BindPoses[i];
            m_invBindPoses[i + 1] = m_bindPoses[i + 1].Inverse();
            if (bone.Name != mainWeaponBoneName) continue;
            turretBoneIdx = i + 1;
            (mainWeaponBindPos, mainWeaponBindRot) = (bone.LocalToWorld.Translation, bone.LocalToWorld.Rotation);
        }
        foreach (var name in m_additionalBones)
        {
            if (m_dictBones.ContainsKey(name)) continue;
            if (name == mainWeaponBoneName) turretBoneIdx = m_dictBones.Count;
            m_dictBones.Add(name, m_dictBones.Count);
        }
        if (RootOf(bones) is { } root) MapParents(root);

        int[] parents = [.. m_dictBones.Keys.Select(GetParentBoneIdx)];
        m_isOffSpringOfMainWeapon = [.. Enumerable.Repeat(-1f, parents.Length)];
        CheckIsOffSpring(parents, turretBoneIdx, new bool[parents.Length], m_isOffSpringOfMainWeapon);
    }

    /// <summary>
    /// Writes for each bone whether it turns with the turret: 1 for the turret's bone and all bones below it, else -1. If the turret's bone
    /// has no parent, it gets -1 itself, but the bones below it still get 1.
    /// </summary>
    /// <param name="parents">For each bone, the index of its parent bone, or -1.</param>
    /// <param name="mainWeapon">Index of the turret's bone, or -1.</param>
    /// <param name="visited">Working memory, false for all bones.</param>
    /// <param name="flags">Receives the result for each bone.</param>
    public static void CheckIsOffSpring(ReadOnlySpan<int> parents, int mainWeapon, Span<bool> visited, List<float> flags)
    {
        var path = new List<int>();
        for (var bone = 0; bone < parents.Length; bone++)
        {
            path.Clear();
            float flag;
            for (var at = bone; ; at = parents[at])
            {
                path.Add(at);
                flag = parents[at] < 0 ? -1f : visited[at] ? flags[at] : 1f;
                if (parents[at] < 0 || visited[at] || at == mainWeapon || parents[at] == mainWeapon) break;
            }
            foreach (var passed in path) (visited[passed], flags[passed]) = (true, flag);
        }
    }

    /// <summary>
    /// Returns the rotation of a matrix. Two opposite quaternions stand for the same rotation; the one closer to the reference is returned,
    /// so that blending from one frame to the next turns the short way.
    /// </summary>
    public static Quaternion GetRotation(in Matrix m, Quaternion reference)
    {
        static float Part(float square, float side) => MathF.CopySign(0.5f * MathF.Sqrt(MathF.Max(0f, square)), side < 0f ? -1f : 1f);
        float x = m[0, 0], y = m[1, 1], z = m[2, 2];
        var rotation = new Quaternion(
            Part(1f + x - y - z, m[2, 1] - m[1, 2]), Part(1f - x + y - z, m[0, 2] - m[2, 0]),
            Part(1f - x - y + z, m[1, 0] - m[0, 1]), Part(1f + x + y + z, 1f));
        return Quaternion.Dot(rotation, reference) < 0f ? -rotation : rotation;
    }

    /// <summary>Returns the node itself or the first node below it with this name, or null when there is none.</summary>
    public static Transform? FindChildRecursive(Transform node, string name)
    {
        if (node.Name == name) return node;
        foreach (var child in node.Children)
            if (FindChildRecursive(child, name) is { } found) return found;
        return null;
    }

    /// <summary>Returns the lowest node that contains all bones. It can be a bone itself.</summary>
    static Transform? RootOf(Transform?[] bones)
    {
        var root = bones.FirstOrDefault();
        while (root is not null && !bones.All(bone => IsAtOrBelow(bone, root))) root = root.Parent;
        return root;
    }

    static bool IsAtOrBelow(Transform? node, Transform root)
    {
        while (node is not null && node != root) node = node.Parent;
        return node is not null;
    }

    /// <summary>Stores the nearest bone above each node, for the root and all nodes below it.</summary>
    void MapParents(Transform root)
    {
        var waiting = new Queue<Transform>([root]);
        while (waiting.TryDequeue(out var node))
        {
            if (node.Parent is { } parent)
                m_dictParentBones!.Add(node.Name, m_dictBones!.TryGetValue(parent.Name, out var bone) ? bone : m_dictParentBones.GetValueOrDefault(parent.Name, -1));
            foreach (var child in node.Children) waiting.Enqueue(child);
        }
    }
}
