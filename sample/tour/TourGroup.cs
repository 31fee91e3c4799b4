using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text;

namespace Trelm.Sample.Tour;

/// <summary>
/// Visits all scenes, each in a process of its own. This way no scene depends on what another one left behind, and several run at once.
/// </summary>
static class TourGroup
{
    static readonly TimeSpan timeLimit = TimeSpan.FromMinutes(5);

    /// <param name="words">The command line, which is passed on to each process.</param>
    /// <param name="sideBySide">How many scenes are visited at once.</param>
    /// <returns>The exit code.</returns>
    public static int Run(string[] words, int sideBySide)
    {
        var start = Stopwatch.StartNew();
        string[] scenes = SampleScenes.Names;
        var failedScenes = new ConcurrentQueue<string>();
        Parallel.ForEachAsync(scenes, new ParallelOptions { MaxDegreeOfParallelism = sideBySide }, async (scene, _) =>
        {
            if (!await Visit(scene, words)) failedScenes.Enqueue(scene);
        }).Wait();
        var result = failedScenes.IsEmpty ? "all is well" : $"something went wrong in {string.Join(", ", failedScenes)}";
        Console.WriteLine($"The tour of {scenes.Length} scenes took {start.Elapsed.TotalSeconds:0} s, and {result}.");
        return failedScenes.IsEmpty ? 0 : 1;
    }

    /// <summary>
    /// Visits one scene and prints the result, together with the whole log when something went wrong. Returns true when all is well.
    /// </summary>
    static async Task<bool> Visit(string scene, string[] words)
    {
        var command = new ProcessStartInfo(Environment.ProcessPath!, [.. words, "--scene", scene])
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
            text.Append($"{scene}: came to no end within {timeLimit.TotalMinutes} minutes\n");
        }
        foreach (var line in (await output).Split('\n', StringSplitOptions.RemoveEmptyEntries)) text.Append($"{scene}: {line}\n");
        var hasSucceeded = guide.ExitCode == 0;
        Console.Write(hasSucceeded ? text.ToString() : $"{await log}{text}");
        return hasSucceeded;
    }
}
