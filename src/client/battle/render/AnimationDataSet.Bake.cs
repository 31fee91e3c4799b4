using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// Bakes the animation clips of a model into the animation texture and its lookup tables. The tool that makes the unit templates runs this;
/// the game only reads the result.
/// </summary>
public sealed partial class AnimationDataSet
{
    /// <summary>Name of bone 0, which never moves.</summary>
    const string FixedBoneName = "EmptyBoneIdentity";

    /// <summary>
    /// Added to the computed number of frames before it is rounded down. Otherwise a small rounding error could drop the last frame.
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

    /// <summary>
    /// Plays each clip on a copy of the model, frame by frame, and writes the pose of each frame to the animation texture. The poses lie
    /// side by side in a row, until the next one no longer fits.
    /// </summary>
    void Bake(GameObject model, SkinnedMeshRenderer renderer, Mesh mesh)
    {
        var texture = new Texture2D(m_animationTextureWidth, m_animationTextureHeight)
        {
            Filter = TextureFilter.Point,
            Wrap = TextureWrap.Clamp,
        };
        m_animationTexture = texture;
        m_animationData = [.. m_animationClips.Select(static _ => new AnimationData())];
        var bones = renderer.Bones;
        var additionalBones = m_additionalBones.Select(name => FindChildRecursive(model.Transform, name)).ToArray();
        // The texture begins with bone 0, which does not belong to the model and never moves.
        const int FixedBoneCount = 1;
        var pixelsPerFrame = PixelsPerBone * (FixedBoneCount + bones.Length + additionalBones.Length);
        if (texture.Width < pixelsPerFrame)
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
            var frameCount = Math.Max(1, (int)(clip.Length * AniFramePerSec + FrameTolerance));
            var frames = new AnimationData.Frame[frameCount];
            m_animationData[clipIndex].m_name = clip.Name;
            m_animationData[clipIndex].m_frames = frames;
            var previousRotations = new Quaternion[bones.Length + additionalBones.Length];
            Array.Fill(previousRotations, Quaternion.Identity);
            for (var frame = 0; frame < frameCount; frame++)
            {
                var fitsInRow = column + pixelsPerFrame <= texture.Width;
                if (!fitsInRow)
                {
                    column = 0;
                    row++;
                }
                if (row >= texture.Height) break;
                clip.Sample(model, (float)frame / frameCount * clip.Length);
                frames[frame] = new(column, row);

                var worldToModel = model.Transform.WorldToLocal;
                pixels.Clear();
                // Write bone 0, which never moves, and then the bones of the renderer.
                WritePose(pixels, Quaternion.Identity, Vector3.Zero);
                for (var i = 0; i < bones.Length; i++)
                {
                    var boneToWorld = bones[i]?.LocalToWorld ?? Matrix.Identity;
                    EncodeWeaponData(bone: i + 1, pixels);
                    // The bind pose takes a vertex from the resting model to its bone. The other two matrices take it from there to its
                    // place in this frame.
                    WriteBone(pixels, worldToModel * (boneToWorld * mesh.BindPoses[i]), ref previousRotations[i]);
                }
                // EncodeWeaponData has set this value for the last bone above, and pixels still contains it. Reset it, because no part of
                // the mesh moves with the additional bones.
                pixels[3].B = 0f;
                for (var i = 0; i < additionalBones.Length; i++)
                {
                    var boneToWorld = additionalBones[i]?.LocalToWorld ?? Matrix.Identity;
                    WriteBone(pixels, worldToModel * boneToWorld, ref previousRotations[bones.Length + i]);
                }
            }
        }
        if (row >= texture.Height) DebugUtil.LogE($"Error: Animation texture too small for {m_referenceModel!.Name}");
        texture.Apply();

        // Writes the pose of a bone. Two quaternions describe the same rotation, so this function chooses the one that is closer to the
        // quaternion of the previous frame.
        void WriteBone(Span<Color> pixels, in Matrix pose, ref Quaternion previousRotation)
        {
            previousRotation = GetRotation(pose, previousRotation);
            WritePose(pixels, previousRotation, pose.Translation);
        }

        // Writes the four pixels of a bone, and moves on to the next column.
        void WritePose(Span<Color> pixels, Quaternion rotation, Vector3 position)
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
            // Index 0 belongs to the bone that never moves.
            var boneIndex = i + 1;
            m_dictBones.Add(bone.Name, boneIndex);
            m_bindPoses[boneIndex] = renderer!.Mesh!.BindPoses[i];
            m_invBindPoses[boneIndex] = m_bindPoses[boneIndex].Inverse();
            if (bone.Name != mainWeaponBoneName) continue;
            turretBoneIdx = boneIndex;
            mainWeaponBindPos = bone.LocalToWorld.Translation;
            mainWeaponBindRot = bone.LocalToWorld.Rotation;
        }
        foreach (var name in m_additionalBones)
        {
            if (m_dictBones.ContainsKey(name)) continue;
            // The bone gets the next free index, which is the number of bones so far.
            if (name == mainWeaponBoneName) turretBoneIdx = m_dictBones.Count;
            m_dictBones.Add(name, m_dictBones.Count);
        }
        if (RootOf(bones) is { } root) MapParents(root);

        // Start with -1 for each bone, which means that it does not turn with the turret. Then set 1 for the bones that do.
        int[] parents = [.. m_dictBones.Keys.Select(GetParentBoneIdx)];
        m_isOffSpringOfMainWeapon = [.. Enumerable.Repeat(-1f, parents.Length)];
        CheckIsOffSpring(parents, turretBoneIdx, visited: new bool[parents.Length], flags: m_isOffSpringOfMainWeapon);
    }

    /// <summary>
    /// Writes for each bone whether it turns with the turret: 1 for the turret's bone and all bones below it, else -1. The turret's bone
    /// must have a parent, otherwise it gets -1 itself.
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
            // Go up from parent to parent until the result is known, which is then the same for all bones on this path:
            // - A bone without a parent is the top of the model, so there is no turret above the path.
            // - The result for a visited bone has been found before.
            // - The turret's bone and the bones directly below it turn with the turret. The latter are tested by themselves, because the
            //   turret's bone gets -1 if it has no parent.
            path.Clear();
            var current = bone;
            while (true)
            {
                path.Add(current);
                var parent = parents[current];
                var turnsWithTurret = current == mainWeapon || parent == mainWeapon;
                if (parent < 0 || visited[current] || turnsWithTurret) break;
                current = parent;
            }
            var flag = 1f;
            if (parents[current] < 0) flag = -1f;
            else if (visited[current]) flag = flags[current];
            foreach (var passedBone in path)
            {
                visited[passedBone] = true;
                flags[passedBone] = flag;
            }
        }
    }

    /// <summary>
    /// Returns the rotation of a matrix as a quaternion. Two opposite quaternions describe the same rotation, so the one that is closer to
    /// the reference is returned. Otherwise a bone could take the long way round when one frame is blended into the next.
    /// </summary>
    public static Quaternion GetRotation(in Matrix m, Quaternion reference)
    {
        // Four times the square of each component follows from the diagonal of the matrix, and its sign from the other elements.
        float x = m[0, 0], y = m[1, 1], z = m[2, 2];
        var rotation = new Quaternion(
            Component(1f + x - y - z, m[2, 1] - m[1, 2]),
            Component(1f - x + y - z, m[0, 2] - m[2, 0]),
            Component(1f - x - y + z, m[1, 0] - m[0, 1]),
            Component(1f + x + y + z, 1f));
        var isOpposite = Quaternion.Dot(rotation, reference) < 0f;
        return isOpposite ? -rotation : rotation;

        static float Component(float fourfoldSquare, float sign)
        {
            var size = 0.5f * MathF.Sqrt(MathF.Max(0f, fourfoldSquare));
            return MathF.CopySign(size, sign < 0f ? -1f : 1f);
        }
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

    /// <summary>Returns true when a node is the root or lies anywhere below it.</summary>
    static bool IsAtOrBelow(Transform? node, Transform root)
    {
        while (node is not null && node != root) node = node.Parent;
        return node is not null;
    }

    /// <summary>Fills <see cref="m_dictParentBones"/>: the nearest bone above each node, for the root and all nodes below it.</summary>
    void MapParents(Transform root)
    {
        // Parents come before their children, so the result for a parent that is no bone itself is already known.
        var remainingNodes = new Queue<Transform>([root]);
        while (remainingNodes.TryDequeue(out var node))
        {
            if (node.Parent is { } parent)
            {
                var isParentBone = m_dictBones!.TryGetValue(parent.Name, out var nearestBone);
                if (!isParentBone) nearestBone = m_dictParentBones!.GetValueOrDefault(parent.Name, -1);
                m_dictParentBones!.Add(node.Name, nearestBone);
            }
            foreach (var child in node.Children) remainingNodes.Enqueue(child);
        }
    }
}
