using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>Tests the animation helpers for scripts. They play a clip that moves a door from 0 to 10 in two seconds.</summary>
public sealed class ScriptAnimationTests : RunTest
{
    /// <summary>Distance that the door moves in each second of the clip.</summary>
    const float Speed = 5f;

    readonly GameObject door = new("door");
    readonly Animation animation;

    public ScriptAnimationTests() => animation = door.Add<Animation>(made =>
    {
        made.PlayAutomatically = false;
        made.Clips =
        [
            new()
            {
                Name = "slide", Length = 2f,
                Tracks =
                [
                    new() { Member = "position", Curves = [Curve.Straight((0f, 0f), (2f, 10f)), Curve.Constant(0f), Curve.Constant(0f)] },
                ],
            },
        ];
    });

    float X => door.Transform.LocalPosition.X;

    [Fact]
    public void Clip_plays_forwards_and_backwards()
    {
        LuaAssistantCommonUtil.PlayAnimation(animation, "slide");
        GameLoop.Step(0.5f);
        Assert.Equal(0.5f * Speed, X, 0.01f);

        // Played backwards, the clip begins at its end, where the door is at 10.
        LuaAssistantCommonUtil.PlayAnimationReverse(animation, "slide");
        GameLoop.Step(0.5f);
        Assert.Equal(10f - 0.5f * Speed, X, 0.01f);

        // Played from its beginning, the clip moves forwards again.
        LuaAssistantCommonUtil.PlayAnimationFromBeginning(animation, "slide");
        GameLoop.Step(0.5f);
        Assert.Equal(0.5f * Speed, X, 0.01f);

        // The name of a missing clip changes nothing.
        LuaAssistantCommonUtil.PlayAnimation(animation, "unknown");
        Assert.True(animation.IsPlayingClip("slide"));
    }

    [Fact]
    public void First_and_last_pose_are_applied_immediately()
    {
        door.Transform.LocalPosition = new(99f, 0f, 0f);
        // An empty name stands for the default clip.
        LuaAssistantCommonUtil.PlayAnimationFromBeginning(animation, "");
        Assert.Equal(0f, X);
        Assert.True(animation.IsPlaying);
        // Without a name, all playing clips move to their last pose.
        LuaAssistantCommonUtil.SetAnimationInLastSample(animation);
        Assert.Equal(10f, X, 0.01f);

        // With a name, the clip need not be playing.
        animation.Stop();
        door.Transform.LocalPosition = default;
        LuaAssistantCommonUtil.SetAnimationInLastSample(animation, "slide");
        Assert.Equal(10f, X, 0.01f);
        Assert.Throws<ArgumentException>(() => LuaAssistantCommonUtil.SetAnimationInLastSample(animation, "unknown"));
    }
}
