namespace Trelm.Tests;

/// <summary>
/// Base class of tests. Each test is a run of the game of its own, and <see cref="Dispose"/> resets everything that it has changed.
/// </summary>
/// <remarks>
/// If a test is disturbed by static fields that an earlier test has changed, let the class with these fields reset them in
/// <see cref="App.RunEnded"/>. Tests don't reset them.
/// </remarks>
public abstract class RunTest : IDisposable
{
    /// <summary>The settings of <see cref="App"/> before the test.</summary>
    readonly (string, string, SystemLanguage, int) app = (App.DataPath, App.PersistentDataPath, App.Language, App.TargetFrameRate);
    /// <summary>The search path for programs before the test.</summary>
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

    /// <summary>The warnings and errors in the log since the test began.</summary>
    protected List<string> Errors { get; } = [];

    /// <summary>A temporary folder, which is deleted after the test.</summary>
    protected string Folder => folder ??= Directory.CreateTempSubdirectory("trelm-").FullName;

    /// <summary>Replaces a program of the system with a shell script until the end of the test.</summary>
    protected void StandIn(string program, string script)
    {
        var file = Path.Combine(Folder, program);
        File.WriteAllText(file, "#!/bin/sh\n" + script);
        if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(file, (UnixFileMode)0b111_101_101);
        Environment.SetEnvironmentVariable("PATH", $"{Folder}:{path}");
    }

    /// <summary>
    /// Waits for other threads and programs until the condition is true. Fails after a minute, which is enough even on a busy machine.
    /// </summary>
    protected static void WaitFor(Func<bool> done, Action? meanwhile = null)
    {
        for (var end = Environment.TickCount64 + 60_000; !done(); Thread.Sleep(1))
        {
            Assert.True(Environment.TickCount64 < end, "The condition was still false after a minute.");
            meanwhile?.Invoke();
        }
    }

    /// <summary>Called for each entry in the log.</summary>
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
