using Trelm.Battle;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures a frame in which 300 vehicles drive in circles and leave tracks, while the maximum number of tracks already exists. Limits: 0.1
/// ms and no garbage.
/// </summary>
public class GroundTracks
{
    const int VehicleCount = 300;

    /// <summary>Seconds per frame, the speed of the vehicles per second, and the radius of their circles.</summary>
    const float Step = 1f / 30f, Speed = 2.2f, Radius = 8f;

    readonly GroundTrailsManager.TrailInstance[] tracks = new GroundTrailsManager.TrailInstance[VehicleCount];
    Material material = null!;

    /// <summary>The angle that each vehicle has driven on its circle, in radians.</summary>
    float drivenAngle;

    /// <summary>Makes the vehicles, and lets them drive for 20 seconds. By then, the maximum number of tracks exists.</summary>
    [GlobalSetup]
    public void SetUp()
    {
        DrawingScene.Open();
        material = new(Shader.Find("Unlit/Color"));
        for (var i = 0; i < VehicleCount; i++)
        {
            var (position, rotation) = PlaceOf(i);
            tracks[i] = new(material, position, rotation) { m_texCoordStep = 0.5f };
        }
        for (var frame = 0; frame < 20f / Step; frame++) Drive();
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

    /// <summary>Moves all vehicles and runs one frame.</summary>
    void Drive()
    {
        drivenAngle += Speed * Step / Radius;
        for (var i = 0; i < VehicleCount; i++)
        {
            var (position, rotation) = PlaceOf(i);
            tracks[i].UpdatePosition(position, rotation, isBreak: false);
        }
        GroundTrailsManager.instance.Update();
        GameLoop.Step(Step);
    }

    /// <summary>Returns where a vehicle is on its circle. The centres of the circles form a grid with 20 columns.</summary>
    (Vector3 Position, Quaternion Rotation) PlaceOf(int vehicle)
    {
        Vector3 centre = new(vehicle % 20 * 6f - 60f, 0f, vehicle / 20 * 6f - 45f);
        var (sin, cos) = MathF.SinCos(drivenAngle + vehicle);
        return (centre + new Vector3(cos * Radius, 0f, sin * Radius), Rotation.Look(new(-sin, 0f, cos)));
    }
}
