using System.Diagnostics;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures the time from the start of the process to the login, including the download of a patch. The lobby follows within a few frames
/// after the login.
/// </summary>
public class ColdStart
{
    SampleGame game = null!;

    [GlobalSetup]
    public void Prepare() => game = new();

    [GlobalCleanup]
    public void Clear() => game.Dispose();

    /// <summary>Starts the client as a process of its own, and waits until it shows the login.</summary>
    [Benchmark]
    public void ToLogin()
    {
        string[] arguments = [AppContext.BaseDirectory + "trelm.dll", "--content", game.Installed, "--offscreen"];
        var start = new ProcessStartInfo("dotnet", arguments) { RedirectStandardError = true };
        // On Linux, programs keep the data of their user in this folder. An empty folder makes each run start as a new player.
        start.Environment["XDG_DATA_HOME"] = game.NewPlayer();
        using var client = Process.Start(start)!;
        // The client logs this line when the login appears.
        while (client.StandardError.ReadLine()?.Contains("Lua version complete") == false) { }
        client.Kill();
        client.WaitForExit();
    }
}
