using Trelm.UI;

namespace Trelm.Tests;

public sealed class UIToggleEffectTests : RunTest
{
    [Fact]
    public void Clips_play_forward_when_the_toggle_goes_on_and_back_when_it_goes_off()
    {
        var door = new GameObject("door");
        var toggle = door.Add<ToggleButton>();
        var clip = new AnimationClip { Name = "open", Length = 1f, Tracks = [new() { Member = "position", Curves = [Curve.Straight((0f, 0f), (1f, 10f)), new(), new()] }] };
        var animation = door.Add<Animation>(animation => (animation.PlayAutomatically, animation.DefaultClip) = (false, clip));
        var effect = door.Add<UIToggleEffect>(effect => (effect.m_Toggle, effect.m_TargetAni) = (toggle, [animation]));
        toggle.onChange.Add(effect.OnValueChange);

        toggle.value = true;
        GameLoop.Step(0.25f);
        Assert.Equal(2.5f, door.Transform.LocalPosition.X, 3);
        toggle.value = false;
        GameLoop.Step(0.1f);
        Assert.Equal(9f, door.Transform.LocalPosition.X, 3);
    }
}
