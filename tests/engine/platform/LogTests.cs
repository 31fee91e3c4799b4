namespace Trelm.Engine.Tests;

public sealed class LogTests : RunTest
{
    [Fact]
    public void What_comes_in_every_frame_is_printed_once()
    {
        var output = new StringWriter { NewLine = "\n" };
        Log.Output = output;
        Log.Info("knocking\n");
        for (var i = 0; i < 3; i++) Log.Warning("nobody answers\n");
        Log.Info("knocking\n");
        Assert.Equal("knocking\n[Warning] nobody answers\n(2 times more)\nknocking\n", output.ToString());
    }
}
