namespace Trelm.Tests;

/// <summary>The module with which the sample's scripts spread work over several frames.</summary>
public sealed class SampleTasksTests : ScriptedTest
{
    /// <summary>Loads the module with a clock that stands still. To advance it, a test changes the script variable "now".</summary>
    public SampleTasksTests()
    {
        admin.luaMgr.luaState!.Loader.SearchPaths.Add($"{SampleContentTests.Sample}/scripts/?");
        Run("""
            now, said = 0, ''
            TimeStampUtil = { GetCurrentTime = function() return now end }
            Tasks = require 'Utils.Tasks'
            function say(word) said = said .. word end
            """);
    }

    [Fact]
    public void Tasks_continue_in_order_when_a_frame_has_no_time_left()
    {
        Run("""
            Tasks.Add(function()
                say 'a'
                -- The task has used up the 0.002 seconds that all tasks may take in a frame, so it pauses.
                now = now + 0.003
                Tasks.Pause()
                say 'b'
                Tasks.WaitUntil(function() return isReady end)
                say 'c'
            end)
            Tasks.Add(function() error 'lost' end)
            Tasks.Add(say, 'd')
            """);
        // Each step is a frame, and returns all letters that the tasks have said so far.
        Assert.Equal("a", Step());
        Assert.Equal("ab", Step());
        // The first task waits, and the others wait for it.
        Assert.Equal("ab", Step());
        Run("isReady = true");
        // The first task ends, and the second one fails. The third one then runs in the next frame.
        Assert.Contains("lost", Assert.Throws<LuaException>(Step).Message);
        Assert.Equal("abcd", Step());
    }

    [Fact]
    public void No_task_runs_in_the_frame_after_a_long_one()
    {
        // The first task takes ten times as long as all tasks may take in a frame. After it, one frame is left out.
        Run("""
            Tasks.Add(function() now = now + 0.02 end)
            Tasks.Add(say, 'a')
            """);
        Assert.Equal(["", "", "a"], [Step(), Step(), Step()]);
    }

    [Fact]
    public void Pause_inside_a_callback_does_not_interrupt_the_task()
    {
        // The frame has no time left, but Lua cannot pause inside a function that gsub calls.
        Run("Tasks.Add(function() now = now + 0.003 ('a'):gsub('a', function(word) Tasks.Pause() say(word) end) end)");
        Assert.Equal("a", Step());
    }

    /// <summary>Runs one frame of tasks, and returns all letters that tasks have said so far.</summary>
    string Step() => Run<string>("Tasks.Step() return said");
}
