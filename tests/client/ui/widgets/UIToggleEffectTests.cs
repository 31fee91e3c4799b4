using Trelm.UI;

namespace Trelm.Tests;

public sealed class UIToggleEffectTests : RunTest
{
    [Fact]
    public void Toggle_switches_objects_plays_animations_and_calls_methods()
    {
        GameObject lamp = new("lamp"), shade = new("shade");
        var lit = 0;
        lamp.Add<EnableTrigger>().events.Add(() => lit++);
        var toggle = new GameObject("toggle").Add<ToggleButton>();
        var effect = toggle.Object.Add<UIToggleEffect>(effect =>
        {
            effect.m_Toggle = toggle;
            effect.m_TargetActive = [lamp];
            effect.m_TargetUnActive = [shade];
        });
        toggle.onChange.Add(effect.OnValueChange);

        // The toggle also plays a tween that moves the hand by 1 within a second. The tween plays backward when the toggle is switched off.
        // In addition, the toggle calls a method that changes the colour of the title.
        var hand = new GameObject("hand").Add<MoveTween>(static tween => tween.to = Vector3.One);
        effect.m_TargetTweener = [hand];
        var title = new GameObject("title").Add<UILabel>();
        effect.m_NotifyTarget = title.Object.Add<LabelColor>(static colors => colors.hightlightColor = Color.Red);
        effect.m_TglOnMethod = effect.m_TglOffMethod = nameof(LabelColor.Hightlight);
        (effect.m_TglOnParam, effect.m_TglOffParam) = (["true"], ["false"]);

        foreach (var isOn in (bool[])[true, false, true])
        {
            toggle.value = isOn;
            Assert.Equal((isOn, !isOn), (lamp.ActiveSelf, shade.ActiveSelf));
            Assert.Equal(isOn ? Color.Red : Color.White, title.color);
            GameLoop.Step(0.25f);
            Assert.Equal(isOn ? 0.25f : 0f, hand.Transform.LocalPosition.X);
        }
        // The trigger notices each time the lamp becomes active. The lamp was active from the beginning, so this happened only when the
        // toggle was switched on for the second time.
        Assert.Equal(1, lit);
    }

    [Fact]
    public void Clip_plays_forward_when_the_toggle_is_switched_on_and_backward_when_it_is_switched_off()
    {
        var door = new GameObject("door");
        var toggle = door.Add<ToggleButton>();
        var track = new ClipTrack { Member = "position", Curves = [Curve.Straight((0f, 0f), (1f, 10f)), new(), new()] };
        var clip = new AnimationClip { Name = "open", Length = 1f, Tracks = [track] };
        var animation = door.Add<Animation>(animation => (animation.PlayAutomatically, animation.DefaultClip) = (false, clip));
        var effect = door.Add<UIToggleEffect>(effect => (effect.m_Toggle, effect.m_TargetAni) = (toggle, [animation]));
        toggle.onChange.Add(effect.OnValueChange);

        // The clip moves the door by 10 units within one second.
        toggle.value = true;
        GameLoop.Step(0.25f);
        Assert.Equal(2.5f, door.Transform.LocalPosition.X, precision: 3);

        // Played backward, the clip starts at its end.
        toggle.value = false;
        GameLoop.Step(0.1f);
        Assert.Equal(9f, door.Transform.LocalPosition.X, precision: 3);
    }
}
