using Trelm.Battle;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures a frame in which 300 vehicles drive in circles and leave tracks, while the maximum number of tracks already exists. Limits: 0.1
/// ms and no garbage.
/// </summary>
public class GroundTracks
{
    const int Machines = 300;
    const float Step = 1f / 30f, Speed = 2.2f, Radius = 8f;

    readonly GroundTrailsManager.TrailInstance[] tracks = new GroundTrailsManager.TrailInstance[Machines];
    Material material = null!;
    float way;

    [GlobalSetup]
    public void SetUp()
    {
        DrawingScene.Open();
        material = new(Shader.Find("Unlit/Color"));
        for (var i = 0; i < Machines; i++)
        {
            var (place, turn) = PlaceOf(i);
            tracks[i] = new(material, place, turn) { m_texCoordStep = 0.5f };
        }
        for (var i = 0; i < 600; i++) Drive();
    }

    [GlobalCleanup]
    public void CleanUp()
    {
        foreach (var track in tracks) track.BreakTrails();
        EngineObject.DestroyNow(material);
        DrawingScene.Leave();
    }

    [Benchmark(Baseline = true)]
    public void Frame_without_tracks() => GameLoop.Step(Step);

    [Benchmark]
    public void Frame_with_tracks() => Drive();

    void Drive()
    {
        way += Speed * Step / Radius;
        for (var i = 0; i < Machines; i++)
        {
            var (place, turn) = PlaceOf(i);
            tracks[i].UpdatePosition(place, turn, isBreak: false);
        }
        GroundTrailsManager.instance.Update();
        GameLoop.Step(Step);
    }

    (Vector3 Place, Quaternion Turn) PlaceOf(int machine)
    {
        var (sin, cos) = MathF.SinCos(way + machine);
        return (new(machine % 20 * 6f - 60f + cos * Radius, 0f, machine / 20 * 6f - 45f + sin * Radius), Rotation.Look(new(-sin, 0f, cos)));
    }
}
