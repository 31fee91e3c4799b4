using Trelm.Content;
using Trelm.Map;

namespace Trelm.Benchmarks.Map;

/// <summary>
/// Measures a frame with nothing but the island's ground and water at 1280 x 720 pixels, because their shaders run for every pixel.
/// </summary>
public class DrawnGround
{
    const float Frame = 1f / 30f;

    /// <summary>Position of the player's city, which has a river beside it.</summary>
    static readonly Vector3 home = new(5766f, 0f, 5600f);

    [Params(50, 180)] public int Height;

    SampleGame sample = null!;

    /// <summary>Loads the island, and runs frames until all of the visible ground is loaded.</summary>
    [GlobalSetup]
    public void Open()
    {
        DrawingScene.Open();
        sample = new();
        sample.Install();
        Scenes.Clear();
        var camera = new GameObject("camera").Add<Camera>();
        (camera.IsMain, camera.FieldOfView, camera.Far) = (true, 45f, 5000f);
        camera.Transform.SetPlace(home + new Vector3(Height * 0.7f, Height, 0f), Rotation.Euler(55f, -90f, 0f));
        var world = GameObject.Copy(ResourcesMgr.Instance.Load<GameObject>("assets/trelm/maps/map.prefab", autoRef: true)!).Get<World2D>()!;
        world.mapInfo = ResourcesMgr.Instance.Load<MapInfo>("assets/trelm/maps/isle.asset", autoRef: true);
        // Show no objects on the ground.
        world.foregroundLODLevels = [new(0f, 1f, 1000f)];
        for (var i = 0; i < 100; i++) GameLoop.Step(Frame);
    }

    [GlobalCleanup]
    public void CleanUp()
    {
        Scenes.Clear();
        sample.LeaveScene();
    }

    [Benchmark]
    public void Draw()
    {
        GameLoop.Step(Frame);
        DrawingScene.Gl.Finish();
    }
}
