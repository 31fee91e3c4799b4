using Trelm.Battle;
using Trelm.Engine.Tests;
using Trelm.Tools;

namespace Trelm.Tests;

/// <summary>Tests the tools that measure how much work visual effects cause.</summary>
public sealed class EffectCostTests : DrawingTest
{
    [Fact]
    public void Each_draw_of_a_pixel_is_counted_but_the_background_is_not()
    {
        // The tool needs a shader that adds 0.04 to the green channel with each draw.
        Shader.Load("""
            { "name": "ParticleProfiler/OverDraw", "blend": "One One", "depthTest": "always", "depthWrite": false, "cull": "off" }
            #vertex
            void main() { gl_Position = toClip(localPosition); }
            #fragment
            void main() { result = vec4(0.0, 0.04, 0.0, 0.0); }
            """u8, "overdraw");
        var camera = new GameObject("camera").Add<Camera>();
        camera.IsMain = true;
        camera.Orthographic = true;
        camera.OrthographicSize = 2f;
        camera.Background = Color.Blue;
        var viewer = camera.Object.Add<ShowOverdraw>();
        Assert.Equal(0f, viewer.m_Data.GetAverageFillrate());

        // In the first frame, only the background is visible.
        GameLoop.Step();
        Assert.Equal((1, 0f, 0f), (viewer.m_Data.m_FrameCount, viewer.m_Data.GetAveragePixDraw(), viewer.m_Data.m_Fillrate));

        // The picture is 4 units wide and high, and three squares of 2 units cover the same quarter of it. The nearest one is drawn first
        // and hides the others, but they count as well.
        Mesh square = new();
        square.Positions.Set([new(-1f, -1f, 0f), new(-1f, 1f, 0f), new(1f, 1f, 0f), new(1f, -1f, 0f)]);
        square.SetQuads();
        for (var i = 0; i < 3; i++)
        {
            var renderer = new GameObject("square").Add<MeshRenderer>();
            renderer.Mesh = square;
            renderer.SharedMaterial = new(Shader.Find("Unlit/Color"));
            renderer.Transform.LocalPosition = new(0f, 0f, 5f + i);
        }
        // Switching the tool off and on again starts a new count.
        viewer.Enabled = false;
        viewer.Enabled = true;
        GameLoop.Step();
        // The tool draws a picture of 512 by 512 pixels.
        const float pixelCount = 512f * 512f, drawsPerPixel = 3f;
        Assert.Equal((pixelCount / 4f, drawsPerPixel), (viewer.m_Data.GetAveragePixDraw(), viewer.m_Data.m_Fillrate));
        // Without the tool, the camera draws with the normal shaders again.
        viewer.Enabled = false;
        Assert.Null(camera.Replacement);
    }

    [Theory]
    [InlineData(false, 0.5f, 0.5f, 2)]      // The effect ends after 1 second, so there are samples at 0.4 and 0.8 seconds.
    [InlineData(true, 0.5f, 0.5f, 12)]      // The recording ends after 5 seconds, so the last sample is at 4.8 seconds.
    public void Effect_is_recorded_until_it_ends_or_the_time_is_up(bool loops, float duration, float lifetime, int sampleCount)
    {
        GameObject effect = new("effect");
        effect.Add<ParticleSystem>(system =>
        {
            system.Loop = loops;
            system.Duration = duration;
            system.Lifetime = lifetime;
        });
        Material particleMaterial = new(Shader.Find("Unlit/Transparent Colored")) { MainTexture = Texture2D.White };
        effect.Add<ParticleRenderer>(renderer => renderer.SharedMaterial = particleMaterial);
        // A second part of the effect turns, and has a material without a texture.
        GameObject ring = new("ring");
        ring.Transform.SetParent(effect.Transform);
        ring.Add<MeshRenderer>(static renderer => renderer.SharedMaterial = Plain(Color.Red));
        ring.Add<FX_Rotation>();
        var profiler = effect.Add<ParticleProfiler>();
        var data = profiler.m_Data;

        // The profiler takes a sample when more than 0.3 seconds have passed since the last one. A frame takes 0.1 seconds, so this is in
        // every fourth frame. The profiler does not count the particles itself, so set their number in each frame.
        const int maxParticleCount = 6;
        for (var frame = 0; frame < 60; frame++)
        {
            data.curParticleCount = frame % (maxParticleCount + 1);
            GameLoop.Step(0.1f);
        }
        Assert.True(profiler.isSimulatedDone);
        Assert.Equal((sampleCount, maxParticleCount), (data.ParticleCountCurve.Count, data.maxParticleCount));
        // The components are the particle system and FX_Rotation. Both parts have a material, but only that of the particles has a texture.
        Assert.Equal((2, 2, 1), (data.componentCount, data.materialCount, data.allTextures.Count));
    }
}
