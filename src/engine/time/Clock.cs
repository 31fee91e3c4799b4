using System.Diagnostics;

namespace Trelm.Engine;

/// <summary>The game time and the real time of this run, in seconds. Tests can advance both by hand.</summary>
public static class Clock
{
    /// <summary>Game time in seconds between two calls of OnFixedStep.</summary>
    public const float FixedStep = 0.02f;

    static readonly Stopwatch sinceStart = Stopwatch.StartNew();

    /// <summary>The game time, and the sum of all frames, in seconds.</summary>
    static double gameTime, steppedTime;

    static Clock() => App.RunEnded += static () =>
    {
        // Do not reset the frame number. Other classes remember in which frame they last did their work, and would skip a frame with the
        // same number.
        Scale = 1f;
        Stepped = false;
        gameTime = 0.0;
        steppedTime = 0.0;
        Delta = 0f;
        UnscaledDelta = 0f;
        SmoothDelta = 0f;
    };

    /// <summary>
    /// Game time since the start. It runs faster or slower with <see cref="Scale"/>, and stands still at scale 0 while frames go on.
    /// </summary>
    public static float GameTime => (float)gameTime;

    /// <summary>Length of this frame in game time.</summary>
    public static float Delta { get; private set; }

    /// <summary>Length of this frame in real time, whatever the scale is.</summary>
    public static float UnscaledDelta { get; private set; }

    /// <summary>
    /// Average of <see cref="Delta"/> over the last frames, for movements that have to stay smooth when the length of frames changes.
    /// </summary>
    public static float SmoothDelta { get; private set; }

    /// <summary>
    /// Real time since the start. It also goes on within a frame, except in a stepped run, where it is the sum of all steps.
    /// </summary>
    public static float RealTime => (float)PreciseRealTime;

    /// <summary><see cref="RealTime"/> with a higher precision, which matters after some hours.</summary>
    public static double PreciseRealTime => Stepped ? steppedTime : sinceStart.Elapsed.TotalSeconds;

    /// <summary>Number of the current frame, which increases until the program ends.</summary>
    public static int Frame { get; private set; }

    /// <summary>Speed of the game time: 1 is normal, 0 stops it.</summary>
    public static float Scale { get; set => field = MathF.Max(0f, value); } = 1f;

    /// <summary>True when <see cref="RealTime"/>, too, only advances with the frames, by the length that each frame is given.</summary>
    public static bool Stepped { get; set; }

    /// <summary>Starts the next frame, which has the given length.</summary>
    internal static void Advance(float seconds)
    {
        Frame++;
        UnscaledDelta = seconds;
        Delta = seconds * Scale;
        // Each new frame has an influence of a fifth on the average.
        SmoothDelta = SmoothDelta == 0f ? Delta : SmoothDelta * 0.8f + Delta * 0.2f;
        gameTime += Delta;
        steppedTime += seconds;
    }
}
