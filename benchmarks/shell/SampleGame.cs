using Trelm.Content;
using Trelm.Foundation;
using Trelm.Sample.Build;
using Trelm.Sample.Server;
using Trelm.Sample.Server.Game;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Benchmarks;

/// <summary>Builds the sample's content in a temporary folder and starts its two servers, as ./play does.</summary>
sealed class SampleGame : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("trelm-").FullName;
    readonly GameServer game;
    readonly ContentServer content;

    /// <summary>
    /// Builds the content, starts both servers, and writes the address of the content server to the file where the client looks for it.
    /// </summary>
    public SampleGame()
    {
        GameLayers.Define();
        new ContentBuilder(Sample, folder).Build();
        game = GameServer.Start(map: folder + "/app!assets/Android/assets/trelm/maps/isle.tdata_assetbundle");
        content = ContentServer.Start(folder + "/served");
        content.GamePort = game.Port;
        File.WriteAllText(Installed + "/Trelm/Resources/BackdoorRootUrl.txt", content.Url);
    }

    /// <summary>The folder with the installed content.</summary>
    public string Installed => folder + "/app";

    /// <summary>Creates an empty data folder, as for somebody who has never played before, and returns its path.</summary>
    public string NewPlayer() => Directory.CreateDirectory($"{folder}/{Guid.NewGuid()}").FullName;

    /// <summary>Makes this program use the sample's content and the data folder of a new player.</summary>
    public void Install()
    {
        (App.DataPath, App.PersistentDataPath) = (Installed, NewPlayer());
        BuiltIn.Folder = GameConst.GameResourceRootDir;
    }

    /// <summary>Cleans up after a benchmark that has shown the sample's content in a <see cref="DrawingScene"/>.</summary>
    public void LeaveScene()
    {
        ResourcesMgr.Forget();
        ResourcePathMgr.Forget();
        Dispose();
        DrawingScene.Leave();
    }

    /// <summary>Opens a window that draws no pixels, to measure only the work of the client itself.</summary>
    public static Window Show()
    {
        Log.Output = null;
        MainThread.Claim();
        IdleCard.Use();
        var window = Window.OpenOffScreen(540, 960);
        Graphics.Start();
        Sound.IsSilent = true;
        return window;
    }

    /// <summary>Ends the client that <see cref="LogIn"/> has started.</summary>
    public static void End()
    {
        MainLoop.Instance!.LiveEntityAdmin.luaMgr.Close();
        Scenes.Clear();
    }

    /// <summary>Runs the client in this program from its start to the lobby, as a player who has already seen the intro.</summary>
    public void LogIn(Action step)
    {
        Install();
        Network.SimulatedReachability = NetworkReachability.Local;
        KeyValueStore.Set("introSeen", 1);
        StartScenes.Offer();
        Scenes.Load(StartScenes.Game);
        StepUntil("LoginBtn");
        Scenes.FindObject("InputBg/InputArea")!.Get<TextField>()!.value = "Anna";
        Press("LoginBtn");
        StepUntil("lobby(Clone)");

        void StepUntil(string path)
        {
            while (Scenes.FindObject(path) is null) step();
        }
    }

    /// <summary>Clicks a button.</summary>
    /// <param name="button">The path of the button's object in the scene.</param>
    public static void Press(string button) => MethodCalls.Notify(Scenes.FindObject(button)!, "OnClick");

    /// <summary>Closes the connections of all players, as a bad network would.</summary>
    public void CloseConnections() => game.CloseConnections();

    public void Dispose()
    {
        content.Dispose();
        game.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>The folder of the sample's sources.</summary>
    public static string Sample
    {
        get
        {
            var root = AppContext.BaseDirectory;
            while (!File.Exists($"{root}/Trelm.slnx")) root = Path.GetDirectoryName(root)!;
            return root + "/sample";
        }
    }
}
