using Trelm.UI;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures a screen of 2,000 widgets in 20 panels, up to the filled vertex buffers, while nothing moves and while one panel moves.
/// </summary>
public class WidgetBenchmarks
{
    /// <summary>Number of panels, and number of widgets in each of them.</summary>
    const int Panels = 20, Widgets = 100;

    readonly List<WidgetPanel> panels = [];
    int step;

    /// <summary>Makes the panels. Half of their widgets are pictures, and the others are labels.</summary>
    [GlobalSetup]
    public void Setup()
    {
        DrawingScene.Open();
        Scenes.Clear();
        var root = new GameObject("root").Add<ScreenRoot>();
        var atlas = GameObject.Template("atlas").Add<PictureAtlas>(atlas =>
        {
            atlas.atlasMaterial = new(Shader.Find("Unlit/Transparent Colored")) { MainTexture = new Texture2D(64, 64) };
            atlas.entries =
            [
                new() { name = "frame", width = 32, height = 32, borderLeft = 8, borderRight = 8, borderTop = 8, borderBottom = 8 },
            ];
        });
        var font = SampleFonts.Load();
        for (var p = 0; p < Panels; p++)
        {
            var panel = new GameObject("panel").Add<WidgetPanel>(panel => panel.depth = p);
            panel.Transform.SetParent(root.Transform, keepWorld: false);
            panels.Add(panel);
            for (var w = 0; w < Widgets; w++)
            {
                var widget = new GameObject("widget");
                widget.Transform.SetParent(panel.Transform, keepWorld: false);
                widget.Transform.LocalPosition = new(w % 10 * 100f, w / 10 * 150f, 0f);
                if (w % 2 == 0)
                {
                    widget.Add<AtlasPicture>(picture =>
                    {
                        picture.atlas = atlas;
                        picture.spriteName = "frame";
                        picture.type = PictureFill.Sliced;
                    });
                }
                else
                {
                    widget.Add<UILabel>(label =>
                    {
                        label.font = font;
                        label.text = "Label " + w;
                        label.depth = 1;
                    });
                }
            }
        }
        for (var i = 0; i < 3; i++) GameLoop.Step();
    }

    [GlobalCleanup]
    public void Cleanup() => DrawingScene.Leave();

    [Benchmark(Baseline = true)]
    public void StillFrame() => GameLoop.Step();

    [Benchmark]
    public void MovingPanel()
    {
        panels[7].Transform.LocalPosition = new(step++ % 100, 0f, 0f);
        GameLoop.Step();
    }
}
