using Trelm.Battle;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Effects with a single task each, such as a blood stain or a flight along a curve.</summary>
public sealed class SmallEffectTests : RunTest
{
    public SmallEffectTests() => Clock.Stepped = true;

    [Fact]
    public void Blood_stain_grows_from_the_start_in_each_use()
    {
        var stain = new GameObject("stain");
        var material = stain.Add<MeshRenderer>(shown => shown.SharedMaterial = new(Shader.Find("Lit"))).Material!;
        stain.Add<GroundBlood>(blood => blood.m_spreadTime = 0.5f);
        // Within 0.5 seconds, the mask value grows from -1 (hidden) to 1 (full size). Effects are reused by switching them off and on.
        for (var use = 0; use < 2; use++)
        {
            Assert.Equal(-1f, material.GetFloat("_MaskValue"));
            GameLoop.Step(0.25f);
            Assert.Equal(0f, material.GetFloat("_MaskValue"), 0.001f);
            GameLoop.Step(0.3f);
            Assert.Equal(1f, material.GetFloat("_MaskValue"));
            stain.SetActive(false);
            stain.SetActive(true);
        }
    }

    [Fact]
    public void Trail_of_a_health_bar_shrinks_slowly_but_grows_at_once()
    {
        var healthBar = new GameObject("health").Add<UIImage>();
        var trailBar = new GameObject("trail").Add<UIImage>();
        trailBar.Object.Add<HpTrail>(trail => trail.targetHp = healthBar);
        // Both bars are full at first. The trail then shrinks by half of the whole bar per second, until it is as long as the health bar.
        healthBar.fillAmount = 0.5f;
        GameLoop.Step(0.4f);
        Assert.Equal(1f - 0.5f * 0.4f, trailBar.fillAmount, 0.001f);
        GameLoop.Step(0.7f);
        Assert.Equal(0.5f, trailBar.fillAmount);

        healthBar.fillAmount = 0.9f;
        GameLoop.Step(0.01f);
        Assert.Equal(0.9f, trailBar.fillAmount);
    }

    [Fact]
    public void Texture_sheet_selects_one_picture()
    {
        var sheet = new GameObject("sheet", typeof(MeshRenderer));
        sheet.Add<TextureSheet>(made =>
        {
            made.tiles = new(4, 2);
            made.frame = 5;
        });
        PropertyBlock shaderValues = new();
        sheet.Get<MeshRenderer>()!.GetBlock(shaderValues);
        // The texture has 4 columns and 2 rows. The upper row contains the pictures 0 to 3, so picture 5 is the second one in the lower
        // row. X and Y are the size of a picture as a part of the texture. Z and W are its position, from the lower left corner.
        Assert.Equal(new Vector4(1f / 4f, 1f / 2f, 1f / 4f, 0f), shaderValues.GetVector("_MainTex_ST"));
    }

    [Theory]
    [InlineData(ParticleScaling.Local, 2f)]
    [InlineData(ParticleScaling.Hierarchy, 3f * 2f)]    // The scale of the parent also counts.
    public void Gravity_of_particles_grows_with_their_scale(ParticleScaling scaling, float expectedScale)
    {
        GameObject parent = new("parent"), sparks = new("sparks");
        sparks.Transform.SetParent(parent.Transform);
        parent.Transform.LocalScale = new(3f);
        sparks.Transform.LocalScale = new(2f);
        var particles = sparks.Add<ParticleSystem>(made => made.Scaling = scaling);
        sparks.Add<ParticleScaleParam>(made => made.gravityModifier = 0.5f);
        GameLoop.Step(0.1f);
        Assert.Equal(expectedScale * 0.5f, particles.GravityMultiplier);
    }

    [Fact]
    public void Flight_ends_at_its_target_and_looks_in_its_direction()
    {
        var flight = new GameObject("flight").Add<TrailCtrl>();
        Vector3 start = Vector3.Zero, target = new(10f, 2f, 0f);
        flight.BeginCtrlTrail(start, target, duration: 1f);

        // The height follows a curve, which here rises evenly from 0 to 1. The value 0.5 always stands for the height of the start (0), and
        // the last value, 1, for that of the target (2). So the first value, 0, stands for -2.
        const float FirstHeight = -2f, Climb = 2f + 2f;
        GameLoop.Step(0.25f);
        Assert.Equal(new Vector3(10f / 4f, FirstHeight + Climb / 4f, 0f), flight.Transform.Position);

        // The flight looks in the direction in which it has moved in the second quarter of the time.
        GameLoop.Step(0.25f);
        var movement = new Vector3(10f / 4f, Climb / 4f, 0f);
        Assert.Equal(0f, Vector3.Distance(movement.Normalised(), flight.Transform.Forward), 0.001f);

        GameLoop.Step(1f);
        Assert.Equal(target, flight.Transform.Position);
    }
}
