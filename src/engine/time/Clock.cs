using System.Diagnostics;

namespace Trelm.Engine;

/// <summary>The game time and the real time of this run, in seconds. Tests can advance both by hand.</summary>
public static class Clock
{
    /// <summary>Game time in seconds between two calls of OnFixedStep.</summary>
    public const float FixedStep = 0.02f;

    static readonly Stopwatch sinceStart = Stopwatch.StartNew();

    /// <summary>Seconds of game time since the run of the game started.</summary>
    static double gameTime;

    /// <summary>
    /// The lengths of all frames of this run together, in seconds. This is the real time while <see cref="Stepped"/> is true.
    /// </summary>
    static double steppedTime;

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
    /// Seconds of game time since the run of the game started. The game time goes faster or slower with <see cref="Scale"/>, and stands
    /// still at scale 0 while frames go on.
    /// </summary>
    public static float GameTime => (float)gameTime;

    /// <summary>Length of this frame in seconds of game time.</summary>
    public static float Delta { get; private set; }

    /// <summary>Length of this frame in seconds of real time, whatever the scale is.</summary>
    public static float UnscaledDelta { get; private set; }

    /// <summary>
    /// Average of <see cref="Delta"/> over the last frames, for movements that have to stay smooth when the length of frames changes.
    /// </summary>
    public static float SmoothDelta { get; private set; }

    /// <summary>
    /// Seconds of real time since the program started. The real time also goes on within a frame. Only while <see cref="Stepped"/> is true,
    /// it is the length of all frames of the run together.
    /// </summary>
    public static float RealTime => (float)PreciseRealTime;

    /// <summary><see cref="RealTime"/> with a higher precision, which matters after some hours.</summary>
    public static double PreciseRealTime => Stepped ? steppedTime : sinceStart.Elapsed.TotalSeconds;

    /// <summary>Number of the current frame, which increases until the program ends.</summary>
    public static int Frame { get; private set; }

    /// <summary>Speed of the game time: 1 is normal, 0 stops it.</summary>
    public static float Scale { get; set => field = MathF.Max(0f, value); } = 1f;

    /// <summary>
    /// True when <see cref="RealTime"/> is not measured, but advances by the length of each frame. Tests use this to decide how much time
    /// passes.
    /// </summary>
    public static bool Stepped { get; set; }

    /// <summary>Starts the next frame, and moves the game time and <see cref="steppedTime"/> on by the length of this frame.</summary>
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
