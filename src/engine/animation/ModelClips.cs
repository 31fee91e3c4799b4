using SharpGLTF.Schema2;

namespace Trelm.Engine;

/// <summary>Imports the animation clips of a model file, and gives the model an <see cref="Animation"/> that can play them.</summary>
sealed class ModelClips : IModelPart
{
    sealed class Options
    {
        /// <summary>The wrap mode of all clips in the file. It is an import option because model files do not store it.</summary>
        public WrapMode Wrap = WrapMode.Default;
    }

    public void Add(ModelRoot model, GameObject root, AssetFile file)
    {
        if (model.LogicalAnimations.Count == 0) return;
        var wrap = file.Options<Options>().Wrap;
        var clips = new List<AnimationClip>();
        foreach (var source in model.LogicalAnimations)
        {
            var clip = new AnimationClip { Name = source.Name ?? $"clip {source.LogicalIndex}", Length = source.Duration, Wrap = wrap };
            foreach (var channel in source.Channels)
                if (Track(channel) is { } track) clip.Tracks.Add(track);
            file.AddPart(clip);
            clips.Add(clip);
        }
        root.Add<Animation>(animation => (animation.Clips, animation.PlayAutomatically) = (clips, false));
    }

    static ClipTrack? Track(AnimationChannel channel)
    {
        if (channel.TargetNode is not { } node) return null;
        (string, Curve[])? moved = channel.TargetNodePath switch
        {
            PropertyPath.translation => ("position", Curves(channel.GetTranslationSampler(), ModelImporter.Mirror.Point)),
            PropertyPath.scale => ("scale", Curves(channel.GetScaleSampler(), static scale => scale)),
            PropertyPath.rotation => ("rotation", Curves(channel.GetRotationSampler())),
            _ => null, // Morph targets are not supported.
        };
        return moved is var (member, curves) ? new() { Path = PathOf(node), Member = member, Curves = curves } : null;
    }

    static Curve[] Curves(IAnimationSampler<Vector3> sampler, Func<Vector3, Vector3> convert)
    {
        var keys = Keys(sampler).Select(key => (key.Key, Value: convert(key.Value))).ToArray();
        return [.. Enumerable.Range(0, 3).Select(i => Curve.Straight([.. keys.Select(key => (key.Key, key.Value[i]))]))];
    }

    static Curve[] Curves(IAnimationSampler<Quaternion> sampler)
    {
        var keys = Keys(sampler).Select(key => (key.Key, Value: ModelImporter.Mirror.Rotation(key.Value))).ToArray();
        // A quaternion and its negative are the same rotation. Choose the one that is closer to the previous key, so that the animation
        // turns the short way.
        for (var i = 1; i < keys.Length; i++)
            if (Quaternion.Dot(keys[i - 1].Value, keys[i].Value) < 0f) keys[i].Value = -keys[i].Value;
        return [.. Enumerable.Range(0, 4).Select(i => Curve.Straight([.. keys.Select(key => (key.Key, key.Value[i]))]))];
    }

    /// <summary>
    /// Returns the keys of a channel. Cubic splines lose their tangents and become straight lines between their points, which is close
    /// enough because exported files have many points.
    /// </summary>
    static IEnumerable<(float Key, T Value)> Keys<T>(IAnimationSampler<T> sampler) => sampler.InterpolationMode == AnimationInterpolationMode.CUBICSPLINE
        ? sampler.GetCubicKeys().Select(static key => (key.Key, key.Value.Value))
        : sampler.GetLinearKeys();

    static string PathOf(Node node) => node.VisualParent is { } parent ? $"{PathOf(parent)}/{ModelImporter.NameOf(node)}" : ModelImporter.NameOf(node);
}
