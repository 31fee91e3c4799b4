using Trelm.UI;

namespace Trelm.Benchmarks;

/// <summary>Measures a hundred numbers that are made of pictures, while all of them change.</summary>
public class PictureNumbers
{
    static readonly string[] values = [.. Enumerable.Range(0, 64).Select(i => (100_000 + i * 7919).ToString())];

    readonly List<UINumSprite> numbers = [];
    int round;

    /// <summary>Makes an atlas with the pictures of the digits, and the numbers that use it.</summary>
    [GlobalSetup]
    public void Open()
    {
        DrawingScene.Open();
        Scenes.Clear();
        var config = new GameObject("config").Add<UINumSpriteConfig>();
        config.newSpriteNames = [.. "0123456789,".Select(character => "digit" + character)];
        config.mAtlas = config.Object.Add<PictureAtlas>(atlas =>
        {
            atlas.atlasMaterial = new(Shader.Find("Unlit/Transparent Colored")) { MainTexture = new Texture2D(110, 20) };
            atlas.entries =
            [
                .. config.newSpriteNames.Select((name, index) => new AtlasEntry { name = name, x = index * 10, width = 10, height = 20 }),
            ];
        });
        var panel = new GameObject("panel").Add<WidgetPanel>();
        for (var i = 0; i < 100; i++)
        {
            var number = new GameObject("number").Add<UINumSprite>(number => (number.mConfig, number.isFreeSize) = (config, i % 2 == 0));
            number.Transform.SetParent(panel.Transform, keepWorld: false);
            numbers.Add(number);
        }
        AllChange();
    }

    [GlobalCleanup] public void Leave() => DrawingScene.Leave();

    [Benchmark(Baseline = true)] public void Still() => GameLoop.Step();

    [Benchmark]
    public void AllChange()
    {
        round++;
        for (var i = 0; i < numbers.Count; i++) numbers[i].intValue = values[(i + round) % values.Length];
        GameLoop.Step();
    }
}
