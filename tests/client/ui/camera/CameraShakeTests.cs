using Trelm.Battle;
using Trelm.Map;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests how explosions and scripts shake the camera and other objects.</summary>
public sealed class CameraShakeTests : ScriptedTest
{
    /// <summary>Height to which the shake raises the camera when the explosion is at the camera.</summary>
    const float GreatestHeight = 2f;

    readonly GameObject loop = new("loop"), camera = new("Main Camera", typeof(Camera));

    /// <summary>
    /// Defines a shake that raises the camera by 2 within 0.2 seconds, and lowers it again. The shake is weaker for a distant explosion,
    /// and absent from 100 units on.
    /// </summary>
    public CameraShakeTests()
    {
        Clock.Stepped = true;
        camera.Transform.SetParent(loop.Transform);
        MapMgr.Instance.Init(loop.Transform);
        loop.Add<CameraShake>(shake =>
        {
            shake.CurveShakeY = Curve.Straight((0f, 0f), (0.2f, GreatestHeight), (0.4f, 0f));
            shake.ShakeScale = Curve.Straight((0f, 1f), (100f, 0f));
        });
    }

    /// <summary>Height of the camera, which starts at 0.</summary>
    float Height => camera.Transform.Position.Y;

    /// <summary>Runs frames of a tenth of a second.</summary>
    static void Steps(int count)
    {
        for (var i = 0; i < count; i++) GameLoop.Step(0.1f);
    }

    [Fact]
    public void Shake_starts_after_its_delay_and_leaves_no_offset()
    {
        // Each frame takes 0.1 seconds. The delay of 0.15 seconds ends in the second frame, which is already the first one of the shake.
        // The camera is highest in the second frame of the shake. It does not quite reach the greatest height, because the shake becomes
        // weaker when the camera moves away from the explosion.
        BattleStage.ShakeCamera!(Vector3.Zero, 0.15f);
        Steps(1);
        Assert.Equal(0f, Height);
        Steps(2);
        Assert.InRange(Height, GreatestHeight - 0.1f, GreatestHeight);

        // During the shake, the camera is moved for another reason, and a second shake replaces the first. Only the movement remains.
        camera.Transform.Position += new Vector3(5f, 0f, 0f);
        BattleStage.ShakeCamera!(Vector3.Zero, 0f);
        Steps(10);
        Assert.Equal(5f, camera.Transform.Position.X);
        Assert.Equal(0f, Height, 0.0001f);
    }

    [Fact]
    public void Object_returns_to_its_position_after_a_shake()
    {
        // The hut moves by 2 along the x axis within half a second, and is back after 0.8 seconds.
        var hut = new GameObject("hut").Add<CameraShakeEffect>(static shake =>
            shake.curveX = Curve.Straight((0f, 0f), (0.5f, 2f), (0.8f, 0f), (1f, 0f)));
        hut.Transform.Position = Vector3.UnitX;
        hut.Trigger();
        // A frame takes 0.1 seconds. The first one shows the beginning of the shake, so the sixth one shows it after half a second.
        Steps(6);
        Assert.Equal(1f + 2f, hut.Transform.Position.X, 0.01f);
        // After six more frames, the hut is back.
        Steps(6);
        Assert.Equal(1f, hut.Transform.Position.X, 0.01f);
    }

    [Theory]
    [InlineData(0.25f, true)]
    [InlineData(0.75f, false)]      // An explosion reaches half a unit to each side, so no part of it is in view here.
    public void Explosion_out_of_view_does_not_shake_the_camera(float distanceBehindView, bool shakes)
    {
        // The zone computes which part of the world is in view.
        var zone = camera.Add<ObjectActivationZone>(zone => zone.m_additionalRotationTilt = 0f);
        loop.Add<MainCamMgr>(cameras => cameras.mainCam = camera.Get<Camera>());
        Steps(1);
        // The camera looks along the z axis, and the view begins at this z coordinate.
        var begin = camera.Get<Camera>()!.Near + zone.m_innerZOffset;
        const float Delay = 0f;
        BattleStage.ShakeCamera!(new(0f, 0f, begin - distanceBehindView), Delay);
        Steps(2);
        Assert.Equal(shakes, Height > 0f);
    }

    /// <summary>
    /// A shake raises the camera by 2 within two frames. It is weaker the farther away the explosion is, and absent from 100 units on.
    /// </summary>
    [Theory]
    [InlineData(0f, 0f, 2f)]
    [InlineData(50f, 0f, 1f)]
    [InlineData(0f, 131f, 0f)]      // Above a height of 130, the camera never shakes.
    public void Shake_is_weaker_from_far_away_and_absent_from_high_up(float distance, float height, float offset)
    {
        camera.Transform.Position = new(0f, height, 0f);
        BattleStage.ShakeCamera!(new(distance, height, 0f), 0f);
        Steps(2);
        Assert.Equal(offset, Height - height, 0.1f);
    }
}
