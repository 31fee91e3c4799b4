namespace Trelm.Battle;

/// <summary>Bones and clips as they were baked for a mesh. The place of its answers; nothing is baked yet.</summary>
public sealed class AnimationDataSet
{
    /// <summary>-1 for an unknown name.</summary>
    public int GetBoneIndex(string boneName) => -1;

    /// <summary>-1 for an unknown name.</summary>
    public int GetAnimationIndex(string animationName) => -1;
}
