using Trelm.UI;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures a frame with 200 damage numbers that rise, grow and fade, up to the filled vertex buffers. The baseline is a frame without
/// numbers. Limit: 0.3 ms more than the baseline.
/// </summary>
public class RisingNumbers
{
    const int Count = 200;

    SignStage stage = null!;

    /// <summary>Starts 200 numbers one after the other, so that they are at different heights.</summary>
    [GlobalSetup(Target = nameof(Rising))]
    public void SetUp()
    {
        stage = new();
        var look = new GameObject("look").Add<UIDamageNumber>(look =>
        {
            // Repeat the animation without end, so that every measured frame contains all numbers.
            look.resId = "NumberNormal";
            look.aniTotalTime = float.MaxValue;
            look.aniPosY = new(new CurveKey(0f, 0f), new CurveKey(1f, 60f)) { PostWrap = WrapMode.Loop };
            look.aniAlpha = new(new CurveKey(0f, 1f), new CurveKey(0.8f, 1f), new CurveKey(1f, 0f)) { PostWrap = WrapMode.Loop };
            look.aniScaleX = look.aniScaleY = new(new CurveKey(0f, 0.6f), new CurveKey(1f, 1.35f)) { PostWrap = WrapMode.Loop };
        });
        var numbers = new GameObject("numbers").Add<UIDamageNumberMgr>(numbers => numbers.normalAni = look);
        Clock.Stepped = true;
        for (var i = 0; i < Count; i++)
        {
            numbers.AddNormalDamageNumber(100 + i, new(i / 20 * 3f, 0f, i % 20 * 3f));
            GameLoop.Step(1f / Count);
        }
    }

    [GlobalSetup(Target = nameof(None))]
    public void SetUpNone() => stage = new();

    [GlobalCleanup] public void CleanUp() => stage.Dispose();

    [Benchmark(Baseline = true)] public void None() => GameLoop.Step(1f / 60f);
    [Benchmark] public void Rising() => GameLoop.Step(1f / 60f);
}
