namespace Trelm.Engine.Tests;

public class GameLoopTests : RunTest
{
    [Fact]
    public void Each_phase_knows_the_time_that_went_into_it()
    {
        static void Work() => Thread.Sleep(5);

        var before = GameLoop.SpentIn(FramePhase.Update);
        GameLoop.Add(FramePhase.Update, Work);
        GameLoop.Step();
        GameLoop.Remove(FramePhase.Update, Work);
        Assert.InRange(GameLoop.SpentIn(FramePhase.Update) - before, TimeSpan.FromMilliseconds(4), TimeSpan.FromSeconds(5));
    }
}
