using System.Diagnostics;
using Trelm.Shell;

namespace Trelm.Benchmarks;

/// <summary>
/// Searches the whole client for leaks: repeats what players do in hours, and after each round prints everything that could accumulate.
/// Pools and the scripts' machine code grow for some rounds, but a number that grows in every round is a fault.
/// Run it with `dotnet run -c Release --project benchmarks -- hours`.
/// </summary>
static class HoursOfPlay
{
    /// <summary>Number of rounds, and number of frames for which the time of a frame is measured after each of them.</summary>
    const int Rounds = 12, QuietFrames = 60;
    const float Frame = 1f / 30f;

    static LuaState Scripts => MainLoop.Instance!.LiveEntityAdmin.luaMgr.luaState!;

    /// <summary>Logs in, plays all rounds, and prints the counts after each of them.</summary>
    public static int Run()
    {
        using var sample = new SampleGame();
        using var window = SampleGame.Show();
        sample.LogIn(Step);
        Console.WriteLine(
            $"{"round",5}{"heap MB",9}{"scripts KB",12}{"their objects",15}{"objects",9}{"sounds",8}{"files",7}{"frame ms",10}");
        for (var round = 0; round <= Rounds; round++)
        {
            if (round > 0) Play(sample);
            PrintCounts(round);
        }
        SampleGame.End();
        return 0;
    }

    /// <summary>Plays one round: opens the map, the lobby and its panels, loses the connection, and restarts the game.</summary>
    static void Play(SampleGame sample)
    {
        SampleGame.Press("Header/Map");
        StepFor(seconds: 25);
        SampleGame.Press("Foot/Lobby");
        foreach (var panel in (string[])["Commanders", "Messages", "Settings"])
        {
            StepUntil("lobby(Clone)");
            SampleGame.Press($"Menu/{panel}");
            StepFor(seconds: 1);
            SampleGame.Press($"{panel.ToLowerInvariant()}(Clone)/Close");
            StepFor(seconds: 1);
        }
        sample.CloseConnections();
        StepUntil("dialog(Clone)");
        SampleGame.Press("dialog(Clone)/Question/Card/Right");
        StepFor(seconds: 2);
        MainLoop.Instance!.RestartGame();
        StepUntil("lobby(Clone)");
        StepFor(seconds: 2);
    }

    /// <summary>Prints how much memory is used, and how many objects, sounds and files exist.</summary>
    static void PrintCounts(int round)
    {
        // Repeat this with a frame in between, because what a finaliser releases is gone only after the next frame.
        for (var i = 0; i < 3; i++)
        {
            Scripts.CollectGarbage();
            GC.Collect();
            GC.WaitForPendingFinalizers();
            Step();
        }
        var objects = Scenes.FindAll<Transform>(includeInactive: true).Count;
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < QuietFrames; i++) GameLoop.Step(Frame);
        var frameTime = Stopwatch.GetElapsedTime(start).TotalMilliseconds / QuietFrames;
        var openFiles = OperatingSystem.IsLinux() ? Directory.GetFiles("/proc/self/fd").Length : 0;
        var heapMegabytes = GC.GetTotalMemory(true) / 1e6;
        var scriptKilobytes = LuaState.MemoryUsed / 1e3;
        Console.WriteLine(
            $"{round,5}{heapMegabytes,9:0.0}{scriptKilobytes,12:0}{Scripts.Objects.Count,15}{objects,9}"
            + $"{Sound.Playing.Count,8}{openFiles,7}{frameTime,10:0.00}");
    }

    /// <summary>Runs frames until an object exists.</summary>
    static void StepUntil(string path)
    {
        while (Scenes.FindObject(path) is null) Step();
    }

    static void StepFor(double seconds)
    {
        for (var end = Clock.PreciseRealTime + seconds; Clock.PreciseRealTime < end;) Step();
    }

    static void Step()
    {
        GameLoop.Step(Frame);
        Thread.Sleep(TimeSpan.FromSeconds(Frame));
    }
}
