using System.Diagnostics;
using Trelm.Content;
using Trelm.Map;

namespace Trelm.Benchmarks.Map;

/// <summary>
/// Measures what the sample's island costs apart from its drawing. Limits: 33 ms for any frame while the view moves by 100 units per
/// second, 1.5 ms to show the decorations of ten nodes, and 50 ms to load the map again.
/// </summary>
public class Isle
{
    const string Path = "assets/trelm/maps/isle.asset";

    /// <summary>Seconds per frame, the speed of the view per second, and the distance that it moves to and fro.</summary>
    const float Frame = 1f / 30f, Speed = 100f, Way = 700f;

    /// <summary>Size of the visible area.</summary>
    static readonly Vector2 view = new(220f, 130f);

    readonly GameObject?[] woods = new GameObject?[40];
    SampleGame sample = null!;
    World2D world = null!;

    /// <summary>How far the view has moved on its way to and fro.</summary>
    float distance;
    TimeSpan longest;

    /// <summary>Loads the island, and moves the view until all decorations on its way are loaded.</summary>
    [GlobalSetup]
    public void Open()
    {
        DrawingScene.Open();
        sample = new();
        sample.Install();
        world = GameObject.Copy(ResourcesMgr.Instance.Load<GameObject>("assets/trelm/maps/map.prefab", autoRef: true)!).Get<World2D>()!;
        world.mapInfo = ResourcesMgr.Instance.Load<MapInfo>(Path, autoRef: true);
        GameLoop.Step(Frame);
        for (var i = 0; i < 500; i++)
        {
            Pan();
            // Run a frame, because the templates of the decorations are loaded between the updates of the map.
            GameLoop.Step(Frame);
        }
        longest = default;
    }

    [GlobalCleanup]
    public void CleanUp()
    {
        if (longest > default(TimeSpan)) Console.WriteLine($"// The longest frame took {longest.TotalMilliseconds:0.00} ms.");
        Scenes.Clear();
        sample.LeaveScene();
    }

    /// <summary>Moves the view for one frame, so that new parts of the map come into view.</summary>
    [Benchmark]
    public void Pan()
    {
        var start = Stopwatch.GetTimestamp();
        distance = (distance + Speed * Frame) % (2f * Way);
        // The view goes there and back: the difference falls from the whole way to 0, and then grows again.
        var corner = world.mapInst!.worldPivot - new Vector2(Way / 2f - MathF.Abs(distance - Way), 300f);
        world.mapInst.Update(corner, corner + view, Frame, forceClearTile: false);
        ForegroundJobParam.GetCoroutines(visible: true).Execute();
        var time = Stopwatch.GetElapsedTime(start);
        if (time > longest) longest = time;
    }

    /// <summary>Shows and removes the decorations of ten nodes, with four objects each.</summary>
    [Benchmark]
    public void Show_ten_nodes()
    {
        var decorations = world.mapInst!.mapInfo.foregroundInfo;
        for (var i = 0; i < woods.Length; i++) woods[i] = decorations.GetForegroundObject(1 + i % 6)!.GetForeground();
        foreach (var wood in woods) ForegroundObject.ReleaseForeground(wood);
    }

    [Benchmark]
    public void Load_again()
    {
        var map = new MapInfo { mapAssetPath = Path };
        map.Init(world.gridInnerRadius, editorMode: false, world);
        map.Dispose();
    }
}
