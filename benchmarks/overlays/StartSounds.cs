using Trelm.UI;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures a frame that starts eight shots while 120 sounds are already playing. Limits: 0.05 ms more than a frame without new sounds, and
/// no garbage.
/// </summary>
public class StartSounds
{
    /// <summary>Number of sounds that are already playing, and of shots that start in the measured frame.</summary>
    const int Playing = 120, Shots = 8;

    /// <summary>
    /// Seconds per frame. The time is short, so that little sound is mixed, but not zero: the mixer would then never release stopped
    /// sounds.
    /// </summary>
    const float Step = 0.0005f;

    const string Engine = "engine", Shot = "shot";

    readonly int[] shots = new int[Shots];
    AudioManager audio = null!;

    /// <summary>Makes the two sounds, and starts those that play all the time.</summary>
    [GlobalSetup]
    public void SetUp()
    {
        Sound.IsSilent = true;
        Log.Output = null;
        audio = new GameObject("sounds").Add<AudioManager>();
        SoundClip clip = new(new short[44100], 1, 44100);
        Sound.Table = new()
        {
            Events =
            [
                new()
                {
                    Path = Engine,
                    Clip = clip,
                    Loop = true,
                    Positional = true,
                    Far = 1000f,
                    Parameters = [new() { Name = "UnitsCount", Volume = Curve.Straight((1f, 0.5f), (30f, 1f)) }],
                },
                new() { Path = Shot, Clip = clip, Positional = true, Far = 1000f },
            ],
        };
        for (var i = 0; i < Playing; i++) audio.Play3D(Engine, Place(i), unitsCount: i % 30 + 1, isLoop: true);
        Eight_more();
    }

    [GlobalCleanup] public void CleanUp() => Scenes.Clear();

    [Benchmark(Baseline = true)] public void As_before() => GameLoop.Step(Step);

    [Benchmark]
    public void Eight_more()
    {
        for (var i = 0; i < Shots; i++) shots[i] = audio.Play3D(Shot, Place(i));
        GameLoop.Step(Step);
        for (var i = 0; i < Shots; i++) audio.Stop(Shot, shots[i]);
    }

    static Vector3 Place(int number) => new(number % 12 * 20f, 0f, number / 12 * 20f);
}
