using Trelm.Foundation;

namespace Trelm.Benchmarks;

/// <summary>Measures one frame of the whole client in the lobby, while nothing happens there. Nothing is drawn.</summary>
public class Lobby
{
    const float Frame = 1f / 30f;

    SampleGame game = null!;

    /// <summary>Starts the client and logs in.</summary>
    [GlobalSetup]
    public void Enter()
    {
        game = new();
        Log.Output = null;
        MainThread.Claim();
        game.LogIn(static () =>
        {
            GameLoop.Step(Frame);
            Thread.Sleep(1);
        });
        // Do not wait for data from the server. The client may wait in each frame, which takes time but no work of the processor.
        ConstantDefine.pollReadWaitTime = 0;
        for (var i = 0; i < 100; i++) GameLoop.Step(Frame);
    }

    [GlobalCleanup]
    public void Leave()
    {
        SampleGame.End();
        game.Dispose();
    }

    [Benchmark]
    public void QuietFrame() => GameLoop.Step(Frame);
}
