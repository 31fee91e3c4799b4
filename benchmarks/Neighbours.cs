namespace Trelm.Benchmarks;

/// <summary>
/// Measures frames with many similar objects. Successive draws with the same mesh and material are merged into one, and so are particle
/// systems with the same material.
/// </summary>
public class Neighbours
{
    /// <summary>Makes 3,000 objects with the same material and five different meshes.</summary>
    [GlobalSetup(Target = nameof(Decorations))]
    public void SetUpDecorations()
    {
        DrawingScene.Open();
        Mesh[] meshes = [.. Enumerable.Range(3, 5).Select(sides => DrawingScene.Tube(sides, 2))];
        var material = new Material(Shader.Find("Unlit/Color"));
        for (var i = 0; i < 3000; i++)
        {
            var renderer = new GameObject("decoration").Add<MeshRenderer>();
            renderer.Mesh = meshes[i % meshes.Length];
            renderer.SharedMaterial = material;
            var level = i / DrawingScene.Count;
            renderer.Transform.Position = DrawingScene.Places[i % DrawingScene.Count].Translation + new Vector3(0f, level, 0f);
        }
    }

    /// <summary>Makes 1,000 particle systems with ten particles each, which stay for the whole benchmark.</summary>
    [GlobalSetup(Target = nameof(Particles))]
    public void SetUpParticles()
    {
        DrawingScene.Open();
        var material = new Material(Shader.Find("Particles/Additive"));
        foreach (ref readonly var place in DrawingScene.Places.AsSpan())
        {
            var smoke = new GameObject("smoke");
            smoke.Add<ParticleRenderer>().SharedMaterial = material;
            var system = smoke.Add<ParticleSystem>();
            system.EmissionRate = 0f;
            system.Lifetime = 1e6f;
            system.StartSpeed = 0f;
            system.StartSize = 0.3f;
            system.Transform.Position = place.Translation;
            system.Emit(10);
        }
    }

    [GlobalCleanup]
    public void CleanUp() => DrawingScene.Leave();

    [Benchmark]
    public void Decorations() => Draw();

    [Benchmark]
    public void Particles() => Draw();

    static void Draw()
    {
        GameLoop.Step();
        DrawingScene.Gl.Finish();
    }
}
