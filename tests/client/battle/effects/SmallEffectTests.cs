using Trelm.Battle;
using Trelm.UI;

namespace Trelm.Tests;

public sealed class SmallEffectTests : RunTest
{
    public SmallEffectTests() => Clock.Stepped = true;

    [Fact]
    public void A_stain_spreads_anew_in_each_use()
    {
        var stain = new GameObject("stain");
        var material = stain.Add<MeshRenderer>(shown => shown.SharedMaterial = new(Shader.Find("Lit"))).Material!;
        stain.Add<GroundBlood>(blood => blood.m_spreadTime = 0.5f);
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
    public void Lost_health_drains_away_and_won_health_is_there_at_once()
    {
        var real = new GameObject("real").Add<UIImage>();
        var lagging = new GameObject("lagging").Add<UIImage>();
        lagging.Object.Add<HpTrail>(trail => trail.targetHp = real);
        real.fillAmount = 0.5f;
        GameLoop.Step(0.4f);
        Assert.Equal(0.8f, lagging.fillAmount, 0.001f);
        GameLoop.Step(0.7f);
        Assert.Equal(0.5f, lagging.fillAmount);
        real.fillAmount = 0.9f;
        GameLoop.Step(0.01f);
        Assert.Equal(0.9f, lagging.fillAmount);
    }

    [Fact]
    public void A_mesh_shows_one_picture_of_a_flip_book()
    {
        var sheet = new GameObject("sheet", typeof(MeshRenderer));
        sheet.Add<TextureSheet>(made => (made.tiles, made.frame) = (new(4, 2), 5));
        PropertyBlock shown = new();
        sheet.Get<MeshRenderer>()!.GetBlock(shown);
        Assert.Equal(new Vector4(0.25f, 0.5f, 0.25f, 0f), shown.GetVector("_MainTex_ST"));
    }

    [Theory]
    [InlineData(ParticleScaling.Local, 2f)]
    [InlineData(ParticleScaling.Hierarchy, 6f)]
    public void Particles_fall_faster_the_larger_they_are(ParticleScaling scaling, float times)
    {
        GameObject above = new("above"), sparks = new("sparks");
        sparks.Transform.SetParent(above.Transform);
        (above.Transform.LocalScale, sparks.Transform.LocalScale) = (new(3f), new(2f));
        var particles = sparks.Add<ParticleSystem>(made => made.Scaling = scaling);
        sparks.Add<ParticleScaleParam>(made => made.gravityModifier = 0.5f);
        GameLoop.Step(0.1f);
        Assert.Equal(times * 0.5f, particles.GravityMultiplier);
    }

    [Fact]
    public void A_flight_begins_as_much_too_low_as_it_climbs()
    {
        var flight = new GameObject("flight").Add<TrailCtrl>();
        flight.BeginCtrlTrail(Vector3.Zero, new(10f, 2f, 0f), 1f);
        GameLoop.Step(0.25f);
        Assert.Equal(new Vector3(2.5f, -1f, 0f), flight.Transform.Position);
        GameLoop.Step(0.25f);
        Assert.Equal(0f, Vector3.Distance(new Vector3(2.5f, 1f, 0f).Normalised(), flight.Transform.Forward), 0.001f);
        GameLoop.Step(1f);
        Assert.Equal(new Vector3(10f, 2f, 0f), flight.Transform.Position);
    }
}
