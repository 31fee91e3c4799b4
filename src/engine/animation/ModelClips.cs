using SharpGLTF.Schema2;

namespace Trelm.Engine;

/// <summary>Imports the animation clips of a model file, and gives the model an <see cref="Animation"/> that can play them.</summary>
sealed class ModelClips : IModelPart
{
    /// <summary>The import options of a model file that concern its clips.</summary>
    sealed class Options
    {
        /// <summary>The wrap mode of all clips in the file. It is an import option because model files do not store it.</summary>
        public WrapMode Wrap = WrapMode.Default;
    }

    /// <summary>
    /// Adds all clips of a model file to its assets, and a component that plays them to <paramref name="root"/>, the template of the model.
    /// </summary>
    public void Add(ModelRoot model, GameObject root, AssetFile file)
    {
        if (model.LogicalAnimations.Count == 0) return;
        var wrap = file.Options<Options>().Wrap;
        var clips = new List<AnimationClip>();
        foreach (var source in model.LogicalAnimations)
        {
            var clip = new AnimationClip { Name = source.Name ?? $"clip {source.LogicalIndex}", Length = source.Duration, Wrap = wrap };
            foreach (var channel in source.Channels)
                if (ReadTrack(channel) is { } track) clip.Tracks.Add(track);
            file.AddPart(clip);
            clips.Add(clip);
        }
        root.Add<Animation>(animation =>
        {
            animation.Clips = clips;
            // The model stands still until code starts a clip, or until a template that includes the model switches this on.
            animation.PlayAutomatically = false;
        });
    }

    /// <summary>Converts the animation of one property of a node. Returns null when the engine does not support it.</summary>
    static ClipTrack? ReadTrack(AnimationChannel channel)
    {
        if (channel.TargetNode is not { } node) return null;
        string member;
        Curve[] curves;
        switch (channel.TargetNodePath)
        {
            case PropertyPath.translation:
                // glTF files use a right-handed space and the engine a left-handed one, so positions have to be mirrored.
                member = "position";
                curves = ReadCurves(channel.GetTranslationSampler(), ModelImporter.Mirror.Point);
                break;
            case PropertyPath.scale:
                member = "scale";
                curves = ReadCurves(channel.GetScaleSampler(), static scale => scale);
                break;
            case PropertyPath.rotation:
                member = "rotation";
                curves = ReadMirroredRotations(channel.GetRotationSampler());
                break;
            default:
                // Morph targets are not supported.
                return null;
        }
        return new() { Path = PathOf(node), Member = member, Curves = curves };
    }

    /// <summary>Returns one curve for each of x, y and z, after converting the vectors to the engine's space.</summary>
    static Curve[] ReadCurves(IAnimationSampler<Vector3> sampler, Func<Vector3, Vector3> convert)
    {
        var keys = ReadKeys(sampler).Select(key => (key.Key, Value: convert(key.Value))).ToArray();
        return [.. Enumerable.Range(0, 3).Select(i => Curve.Straight([.. keys.Select(key => (key.Key, key.Value[i]))]))];
    }

    /// <summary>Returns one curve for each of the four numbers of a quaternion.</summary>
    static Curve[] ReadMirroredRotations(IAnimationSampler<Quaternion> sampler)
    {
        // glTF files use a right-handed space and the engine a left-handed one, so rotations have to be mirrored.
        var keys = ReadKeys(sampler).Select(key => (key.Key, Value: ModelImporter.Mirror.Rotation(key.Value))).ToArray();
        // A quaternion and its negative are the same rotation. Choose the one that is closer to the previous key, so that the object
        // rotates the short way between both keys.
        for (var i = 1; i < keys.Length; i++)
            if (Quaternion.Dot(keys[i - 1].Value, keys[i].Value) < 0f) keys[i].Value = -keys[i].Value;
        return [.. Enumerable.Range(0, 4).Select(i => Curve.Straight([.. keys.Select(key => (key.Key, key.Value[i]))]))];
    }

    /// <summary>
    /// Returns the keys of a channel. Cubic splines lose their tangents and become straight lines between their points, which is close
    /// enough because exported files have many points.
    /// </summary>
    static IEnumerable<(float Key, T Value)> ReadKeys<T>(IAnimationSampler<T> sampler) =>
        sampler.InterpolationMode == AnimationInterpolationMode.CUBICSPLINE
            ? sampler.GetCubicKeys().Select(static key => (key.Key, key.Value.Value))
            : sampler.GetLinearKeys();

    /// <summary>Returns the path from the root of the model to the object that was created for a node.</summary>
    static string PathOf(Node node)
    {
        var name = ModelImporter.NameOf(node);
        return node.VisualParent is { } parent ? $"{PathOf(parent)}/{name}" : name;
    }
}
