using Trelm.Foundation;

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
        game.LogIn(static () =>
        {
            GameLoop.Step(Frame);
            Thread.Sleep(1);
        });
        // a frame may wait for the server, which takes time but no processor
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
