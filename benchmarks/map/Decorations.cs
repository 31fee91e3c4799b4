using Trelm.Map;
using Shader = Trelm.Engine.Shader;

namespace Trelm.Benchmarks.Map;

/// <summary>
/// Measures 3,000 visible decorations that are objects of their own. The baseline draws the same decorations as instances; the objects may
/// take 1.5 times as long.
/// </summary>
public class Decorations
{
    const int Count = 3000, Batch = 128;

    readonly Matrix[] places = [.. Enumerable.Range(0, Count).Select(i => Matrix.Place(PlaceOf(i), TurnOf(i), Vector3.One))];
    Mesh mesh = null!;
    Material material = null!;

    [GlobalSetup(Target = nameof(Instances))]
    public void Open()
    {
        DrawingScene.Open();
        mesh = DrawingScene.Tube(5, 10);
        material = new(Shader.Find("Unlit/Color"));
    }

    /// <summary>Makes an object for each decoration.</summary>
    [GlobalSetup(Target = nameof(Objects))]
    public void Stand()
    {
        Open();
        for (var i = 0; i < Count; i++)
        {
            var decoration = new GameObject("tree");
            decoration.Transform.SetPlace(PlaceOf(i), TurnOf(i));
            var renderer = decoration.Add<MeshRenderer>();
            renderer.Mesh = mesh;
            renderer.SharedMaterials = [material];
        }
    }

    [GlobalCleanup] public void CleanUp() => DrawingScene.Leave();

    /// <summary>Draws all decorations as instances, in batches.</summary>
    [Benchmark(Baseline = true)]
    public void Instances()
    {
        for (var first = 0; first < Count; first += Batch)
        {
            var count = Math.Min(Batch, Count - first);
            Graphics.DrawInstances(mesh, places.AsSpan(first, count), material);
        }
        GameLoop.Step();
        DrawingScene.Gl.Finish();
    }

    [Benchmark]
    public void Objects()
    {
        GameLoop.Step();
        DrawingScene.Gl.Finish();
    }

    static Vector3 PlaceOf(int i) => new(i % 75 - 37f, 0f, i / 75 - 20f);
    static Quaternion TurnOf(int i) => Rotation.Euler(0f, i * 60f, 0f);
}
