using System.Diagnostics;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Shell;

namespace Trelm;

/// <summary>The program's entry point: opens the window and runs the game until the player quits.</summary>
public static class GameProgram
{
    /// <summary>
    /// Stack size of the game's thread in bytes. Scripts and the client call each other many levels deep, which the usual stack cannot
    /// hold.
    /// </summary>
    const int StackSize = 256 << 20;

    static int Main(string[] arguments) => Run(arguments);

    /// <summary>Runs the game with these command-line arguments until the player quits.</summary>
    /// <param name="begin">Replaces the loading of the game's first scene. Called once, when the engine has started.</param>
    /// <returns>
    /// The exit code: 0 after a normal end, 1 if the game had to stop because of an error, and 2 if it could not start because of a wrong
    /// argument or a missing library.
    /// </returns>
    public static int Run(ReadOnlySpan<string> arguments, Action? begin = null)
    {
        try
        {
            // Load LuaJIT first: its machine code needs free address space near the library, which .NET would otherwise take up.
            LuaLibrary.Load();
            var options = LaunchOptions.Parse(arguments);
            var exitCode = 0;
            var gameThread = new Thread(() => exitCode = RunAndGetExitCode(() => Play(options, begin)), StackSize) { Name = "game" };
            gameThread.Start();
            gameThread.Join();
            return exitCode;
        }
        catch (Exception exception) when (exception is ArgumentException or DllNotFoundException)
        {
            Console.Error.WriteLine(exception.Message);
            return 2;
        }
    }

    /// <summary>Opens the window, starts the engine, loads the first scene, and runs the game until it ends.</summary>
    /// <param name="begin">Called instead of loading the first scene, or null.</param>
    static void Play(LaunchOptions options, Action? begin)
    {
        // The thread that calls this method becomes the main thread.
        MainThread.Claim();
        Font.Prepare();
        GameLayers.Define();
        if (options.Content is { } content) App.DataPath = content;
        // In the code, the content server is called the backdoor.
        if (options.Server is { } server) VersionConst.BackdoorRootUrl = server;
        var firstScene = options.Offline ? StartScenes.Game : StartScenes.First;
        if (begin is null) StartScenes.ReadAhead(firstScene);

        using var window = options.OffScreen
            ? Window.OpenOffScreen(width: 540, height: 960)
            : Window.Open("Trelm", width: 540, height: 960);
        _ = new WindowInput(window);
        Sound.IsSilent = options.OffScreen;
        Sound.Open();
        Graphics.Start();
        BuiltIn.Folder = $"{App.DataPath}/Trelm/Resources";
        if (options.Device) ServiceSettings.Current.DeviceBuild = true;
        // In the mode None, the game does not ask the content server for updates.
        if (options.Offline) VersionConst.AppConfig.BackdoorMode = nameof(BackdoorMode.None);
        StartScenes.Offer();
        // The content server may run on this machine. It is then reachable without a network, so report one to the content update.
        var hasNoNetwork = Network.Reachability == NetworkReachability.None;
        if (hasNoNetwork && new Uri(VersionConst.BackdoorRootUrl).IsLoopback) Network.SimulatedReachability = NetworkReachability.Local;
        if (begin is not null) begin();
        else Scenes.Load(firstScene);
        Routine.Start(LogFirstPicture());
        GameHost.Run(window);
        KeyValueStore.Save();
        Graphics.Stop();
        if (App.Failure is { } failure) throw new HostException(failure);
    }

    /// <summary>Logs how many seconds after the start of the process the first picture was drawn.</summary>
    static IEnumerator<Wait> LogFirstPicture()
    {
        yield return Wait.Until(() => Camera.All.Count > 0);
        yield return Wait.EndOfFrame;
        var timeSinceStart = DateTime.Now - Process.GetCurrentProcess().StartTime;
        Log.Info($"First picture after {timeSinceStart.TotalSeconds:0.00} s");
    }

    /// <summary>Runs the game and returns the exit code of the program. Prints the reason when the game could not go on.</summary>
    static int RunAndGetExitCode(Action play)
    {
        try
        {
            play();
            return 0;
        }
        catch (HostException exception)
        {
            Console.Error.WriteLine(exception.Message);
            return 1;
        }
    }
}
