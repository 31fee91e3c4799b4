using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text;

namespace Trelm.Sample.Tour;

/// <summary>
/// Visits all scenes, each in a process of its own. This way no scene depends on what another one left behind, and several run at once.
/// </summary>
static class TourGroup
{
    /// <summary>Maximum time for one scene.</summary>
    static readonly TimeSpan timeLimit = TimeSpan.FromMinutes(5);

    /// <summary>
    /// Visits all scenes and prints the results. Returns the exit code of the program: 0 if no scene has a fault, else 1.
    /// </summary>
    /// <param name="arguments">The command line, which is passed on to each process.</param>
    /// <param name="scenesAtOnce">How many scenes are visited at the same time.</param>
    public static int Run(string[] arguments, int scenesAtOnce)
    {
        var start = Stopwatch.StartNew();
        string[] scenes = SampleScenes.Names;
        var failedScenes = new ConcurrentQueue<string>();
        Parallel.ForEachAsync(scenes, new ParallelOptions { MaxDegreeOfParallelism = scenesAtOnce }, async (scene, _) =>
        {
            if (!await Visit(scene, arguments)) failedScenes.Enqueue(scene);
        }).Wait();
        var result = failedScenes.IsEmpty ? "It found no fault." : $"There are faults in {string.Join(", ", failedScenes)}.";
        Console.WriteLine($"The tour of {scenes.Length} scenes took {start.Elapsed.TotalSeconds:0} s. {result}");
        return failedScenes.IsEmpty ? 0 : 1;
    }

    /// <summary>
    /// Visits one scene in a new process, and prints its output. If the process fails, also prints its whole log. Returns true if it
    /// succeeds.
    /// </summary>
    static async Task<bool> Visit(string scene, string[] arguments)
    {
        var command = new ProcessStartInfo(Environment.ProcessPath!, [.. arguments, "--scene", scene])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        using var guide = Process.Start(command)!;
        var log = guide.StandardError.ReadToEndAsync();
        var output = guide.StandardOutput.ReadToEndAsync();
        var text = new StringBuilder();
        try { await guide.WaitForExitAsync(new CancellationTokenSource(timeLimit).Token); }
        catch (OperationCanceledException)
        {
            guide.Kill();
            await guide.WaitForExitAsync();
            text.Append($"{scene}: was stopped because it did not end within {timeLimit.TotalMinutes} minutes\n");
        }
        foreach (var line in (await output).Split('\n', StringSplitOptions.RemoveEmptyEntries)) text.Append($"{scene}: {line}\n");
        var hasSucceeded = guide.ExitCode == 0;
        Console.Write(hasSucceeded ? text.ToString() : $"{await log}{text}");
        return hasSucceeded;
    }
}
