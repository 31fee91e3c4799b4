using Trelm.Battle;

namespace Trelm.Tests.Battle;

public class AnimationNamesTests
{
    [Fact]
    public void Unknown_clips_and_bones_have_the_index_minus_one()
    {
        var data = new GameObject("data").Add<AnimationDataSet>();
        Assert.Equal((-1, -1), (data.GetAnimationIndex("run"), data.GetBoneIndex("Head")));

        data = new GameObject("data").Add<AnimationDataSet>();
        data.m_animationData = [new() { m_name = "idle" }, new() { m_name = "run" }];
        // As in all baked data, bone 0 is one that never moves.
        data.m_dictBones = new() { ["EmptyBoneIdentity"] = 0, ["Head"] = 1 };
        Assert.Equal((1, 1), (data.GetAnimationIndex("run"), data.AnimationIndex("run")));
        // For an unknown clip, GetAnimationIndex returns -1, but AnimationIndex returns 0, which is the index of the first clip.
        Assert.Equal((-1, 0), (data.GetAnimationIndex("swim"), data.AnimationIndex("swim")));
        Assert.Equal((1, -1), (data.GetBoneIndex("Head"), data.GetBoneIndex("Tail")));
        // The head is a bone, but this data contains no parents of bones.
        Assert.Equal(-1, data.GetParentBoneIdx("Head"));
    }
}
