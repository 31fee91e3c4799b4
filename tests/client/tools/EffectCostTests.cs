using Trelm.Battle;
using Trelm.Engine.Tests;
using Trelm.Tools;

namespace Trelm.Tests;

public sealed class EffectCostTests : DrawingTest
{
    [Fact]
    public void Each_draw_of_a_pixel_counts_and_the_background_does_not()
    {
        Shader.Load("""
            { "name": "ParticleProfiler/OverDraw", "blend": "One One", "depthTest": "always", "depthWrite": false, "cull": "off" }
            #vertex
            void main() { gl_Position = toClip(localPosition); }
            #fragment
            void main() { result = vec4(0.0, 0.04, 0.0, 0.0); }
            """u8, "overdraw");
        var camera = new GameObject("camera").Add<Camera>(camera => (camera.IsMain, camera.Orthographic, camera.OrthographicSize, camera.Background) = (true, true, 2f, Color.Blue));
        var viewer = camera.Object.Add<ShowOverdraw>();
        Assert.Equal(0f, viewer.m_Data.GetAverageFillrate());
        GameLoop.Step();
        Assert.Equal((1, 0f, 0f), (viewer.m_Data.m_FrameCount, viewer.m_Data.GetAveragePixDraw(), viewer.m_Data.m_Fillrate));

        // three squares over a quarter of the picture, the nearest first
        Mesh square = new();
        square.Positions.Set([new(-1f, -1f, 0f), new(-1f, 1f, 0f), new(1f, 1f, 0f), new(1f, -1f, 0f)]);
        square.SetQuads();
        for (var i = 0; i < 3; i++)
            new GameObject("square").Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.SharedMaterial) = (square, new(Shader.Find("Unlit/Color")))).Transform.LocalPosition = new(0f, 0f, 5f + i);
        viewer.Enabled = false;
        viewer.Enabled = true;
        GameLoop.Step();
        Assert.Equal((512f * 512f / 4f, 3f), (viewer.m_Data.GetAveragePixDraw(), viewer.m_Data.m_Fillrate));
        viewer.Enabled = false;
        Assert.Null(camera.Replacement);
    }

    [Theory]
    [InlineData(false, 0.5f, 0.5f, 2)]
    [InlineData(true, 0.5f, 0.5f, 12)]
    public void Effects_are_sampled_until_they_end(bool loops, float duration, float lifetime, int samples)
    {
        GameObject effect = new("effect");
        effect.Add<ParticleSystem>(system => (system.Loop, system.Duration, system.Lifetime) = (loops, duration, lifetime));
        effect.Add<ParticleRenderer>(static renderer => renderer.SharedMaterial = new(Shader.Find("Unlit/Transparent Colored")) { MainTexture = Texture2D.White });
        GameObject ring = new("ring");
        ring.Transform.SetParent(effect.Transform);
        ring.Add<MeshRenderer>(static renderer => renderer.SharedMaterial = Plain(Color.Red));
        ring.Add<FX_Rotation>();
        var profiler = effect.Add<ParticleProfiler>();
        for (var i = 0; i < 60; i++)
        {
            profiler.m_Data.curParticleCount = i % 7;
            GameLoop.Step(0.1f);
        }
        Assert.True(profiler.isSimulatedDone);
        Assert.Equal((samples, 6, 2), (profiler.m_Data.ParticleCountCurve.Count, profiler.m_Data.maxParticleCount, profiler.m_Data.componentCount));
        Assert.Equal((2, 1), (profiler.m_Data.materialCount, profiler.m_Data.allTextures.Count));
    }
}
