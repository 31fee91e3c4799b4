using Trelm.Foundation;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Benchmarks;

/// <summary>The whole client with the sample, without drawing: one frame of the quiet lobby.</summary>
public class Lobby
{
    const float Frame = 1f / 30f;

    SampleGame game = null!;

    [GlobalSetup]
    public void Enter()
    {
        game = new();
        Log.Output = null;
        MainThread.Claim();
        (App.DataPath, App.PersistentDataPath) = (game.Installed, game.NewPlayer());
        BuiltIn.Folder = GameConst.GameResourceRootDir;
        Network.Assumed = NetworkReachability.Local;
        StartScenes.Offer();
        Scenes.Load("BattleMap");
        StepUntil("LoginBtn");
        Scenes.FindObject("InputBg/InputArea")!.Get<TextField>()!.value = "Anna";
        MethodCalls.Notify(Scenes.FindObject("LoginBtn")!, "OnClick");
        StepUntil("lobby(Clone)");
        // a frame may wait for the server, which takes time but no processor
        ConstantDefine.pollReadWaitTime = 0;
        for (var i = 0; i < 100; i++) GameLoop.Step(Frame);
    }

    [GlobalCleanup]
    public void Leave()
    {
        MainLoop.Instance!.LiveEntityAdmin.luaMgr.Close();
        Scenes.Clear();
        game.Dispose();
    }

    [Benchmark]
    public void QuietFrame() => GameLoop.Step(Frame);

    static void StepUntil(string path)
    {
        while (Scenes.FindObject(path) is null)
        {
            GameLoop.Step(Frame);
            Thread.Sleep(1);
        }
    }
}
