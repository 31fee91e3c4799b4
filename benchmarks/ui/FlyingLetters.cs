using Trelm.UI;

namespace Trelm.Benchmarks;

/// <summary>Measures a frame in which 20 labels with 720 letters fly in at once. Limits: 0.15 ms and no garbage.</summary>
public class FlyingLetters
{
    const int Labels = 20;

    /// <summary>Makes the labels, whose letters never finish flying.</summary>
    [GlobalSetup]
    public void Open()
    {
        DrawingScene.Open();
        Scenes.Clear();
        var panel = new GameObject("panel").Add<WidgetPanel>();
        var font = SampleFonts.Load();
        for (var i = 0; i < Labels; i++)
        {
            var label = new GameObject("label");
            label.Transform.SetParent(panel.Transform);
            label.Add<UILabel>(label =>
            {
                label.font = font;
                label.fontSize = 30;
                label.width = 900;
                label.height = 50;
                label.text = "Reinforcementsreachtheharbourtonight";
            });
            label.Add<UILabelTweener>(flight => flight.duration = float.MaxValue);
        }
        // The first frames still allocate memory, which does not count.
        for (var i = 0; i < 10; i++) Fly();
    }

    [GlobalCleanup] public void Leave() => DrawingScene.Leave();

    [Benchmark] public void Fly() => GameLoop.Step();
}
