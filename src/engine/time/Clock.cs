using System.Diagnostics;

namespace Trelm.Engine;

/// <summary>The clocks of the run, all in seconds; a test steps them by hand.</summary>
public static class Clock
{
    public const float FixedStep = 0.02f;

    static readonly Stopwatch sinceStart = Stopwatch.StartNew();
    static double gameTime, steppedTime;

    static Clock() => App.RunEnded += static () =>
    {
        // frames are counted on: by them others know what they have done already
        (Scale, Stepped, gameTime, steppedTime) = (1f, false, 0.0, 0.0);
        Delta = UnscaledDelta = SmoothDelta = 0f;
    };

    /// <summary>Game time: stands still at scale 0 while frames go on.</summary>
    public static float GameTime => (float)gameTime;

    /// <summary>Game time that this frame took.</summary>
    public static float Delta { get; private set; }

    /// <summary>What this frame took, whatever the scale.</summary>
    public static float UnscaledDelta { get; private set; }

    /// <summary>A running mean of <see cref="Delta"/>, for motion that should not jerk with it.</summary>
    public static float SmoothDelta { get; private set; }

    /// <summary>Real time since the start, read at any moment; in a stepped run the sum of all steps.</summary>
    public static float RealTime => (float)PreciseRealTime;

    public static double PreciseRealTime => Stepped ? steppedTime : sinceStart.Elapsed.TotalSeconds;

    public static int Frame { get; private set; }

    public static float Scale { get; set => field = MathF.Max(0f, value); } = 1f;

    /// <summary>Real time too moves only with the frames.</summary>
    public static bool Stepped { get; set; }

    internal static void Advance(float seconds)
    {
        Frame++;
        UnscaledDelta = seconds;
        Delta = seconds * Scale;
        SmoothDelta = SmoothDelta == 0f ? Delta : SmoothDelta * 0.8f + Delta * 0.2f;
        gameTime += Delta;
        steppedTime += seconds;
    }
}
