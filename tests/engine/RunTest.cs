namespace Trelm.Tests;

/// <summary>Base of tests: each has a run of its own, which leaves nothing in the process for the next.</summary>
/// <remarks>State that a test finds changed by an earlier one joins <see cref="App.RunEnded"/> where it lives; nobody cleans up after somebody else.</remarks>
public abstract class RunTest : IDisposable
{
    readonly (string, string, SystemLanguage, int) app = (App.DataPath, App.PersistentDataPath, App.Language, App.TargetFrameRate);
    readonly string? path = Environment.GetEnvironmentVariable("PATH");
    string? folder;

    protected RunTest()
    {
        MainThread.Claim();
        App.PersistentDataPath = $"{Folder}/player";
        RandomSource.Seed(1);
        Log.Output = null;
        Log.Entry += OnLogged;
    }

    /// <summary>What the log has complained about.</summary>
    protected List<string> Errors { get; } = [];

    /// <summary>A folder that vanishes with the test.</summary>
    protected string Folder => folder ??= Directory.CreateTempSubdirectory("trelm-").FullName;

    /// <summary>A shell script that stands in for a program of the system while the test runs.</summary>
    protected void StandIn(string program, string script)
    {
        var file = Path.Combine(Folder, program);
        File.WriteAllText(file, "#!/bin/sh\n" + script);
        if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(file, (UnixFileMode)0b111_101_101);
        Environment.SetEnvironmentVariable("PATH", $"{Folder}:{path}");
    }

    /// <summary>Waits for other threads and programs, however busy the machine is: what takes a minute hangs.</summary>
    protected static void WaitFor(Func<bool> done, Action? meanwhile = null)
    {
        for (var end = Environment.TickCount64 + 60_000; !done(); Thread.Sleep(1))
        {
            Assert.True(Environment.TickCount64 < end, "It never came to its end.");
            meanwhile?.Invoke();
        }
    }

    protected virtual void OnLogged(string text, string trace, LogKind kind)
    {
        if (kind != LogKind.Info) Errors.Add(text);
    }

    public virtual void Dispose()
    {
        Scenes.Clear();
        App.EndRun();
        Log.Entry -= OnLogged;
        (App.DataPath, App.PersistentDataPath, App.Language, App.TargetFrameRate) = app;
        Environment.SetEnvironmentVariable("PATH", path);
        if (folder is not null) Directory.Delete(folder, recursive: true);
        GC.SuppressFinalize(this);
    }
}
