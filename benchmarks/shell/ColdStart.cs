using System.Diagnostics;

namespace Trelm.Benchmarks;

/// <summary>From the start of the process to the login, with a patch to fetch on the way; the lobby follows the login within a few frames.</summary>
public class ColdStart
{
    SampleGame game = null!;

    [GlobalSetup]
    public void Prepare() => game = new();

    [GlobalCleanup]
    public void Clear() => game.Dispose();

    [Benchmark]
    public void ToLogin()
    {
        var start = new ProcessStartInfo("dotnet", [AppContext.BaseDirectory + "trelm.dll", "--content", game.Installed, "--offscreen"]) { RedirectStandardError = true };
        // where the system's programs keep what belongs to their user
        start.Environment["XDG_DATA_HOME"] = game.NewPlayer();
        using var client = Process.Start(start)!;
        while (client.StandardError.ReadLine()?.Contains("Lua version complete") == false) { }
        client.Kill();
        client.WaitForExit();
    }
}
