namespace Trelm.Engine.Tests;

public sealed class LogTests : RunTest
{
    [Fact]
    public void Repeated_entry_is_written_once_with_its_number_of_repetitions()
    {
        var output = new StringWriter { NewLine = "\n" };
        Log.Output = output;
        Log.Info("knocking\n");
        for (var i = 0; i < 3; i++) Log.Warning("nobody answers\n");
        Log.Info("knocking\n");
        Assert.Equal("knocking\n[Warning] nobody answers\n(2 times more)\nknocking\n", output.ToString());
    }
}
