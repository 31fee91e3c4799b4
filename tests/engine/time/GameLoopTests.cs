namespace Trelm.Engine.Tests;

public class GameLoopTests : RunTest
{
    [Fact]
    public void GameLoop_measures_the_time_spent_in_each_phase()
    {
        static void Work() => Thread.Sleep(5);

        var before = GameLoop.GetTimeSpentIn(FramePhase.Update);
        GameLoop.Add(FramePhase.Update, Work);
        GameLoop.Step();
        GameLoop.Remove(FramePhase.Update, Work);
        Assert.InRange(GameLoop.GetTimeSpentIn(FramePhase.Update) - before, TimeSpan.FromMilliseconds(4), TimeSpan.FromSeconds(5));
    }
}
