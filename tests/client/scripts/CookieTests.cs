namespace Trelm.Tests;

/// <summary>The values that the client stores for scripts.</summary>
public sealed class CookieTests : ScriptedTest
{
    [Fact]
    public void Custom_getters_and_setters_are_used_and_listeners_are_called()
    {
        Run("Cookie.Set('plain', 5)");
        Assert.Equal(5, Run<int>("return Cookie.Get 'plain'"));
        // For a key without a value, the function returns the default.
        Assert.Equal(7, Run<int>("return Cookie.Get('unset', function() return 7 end)"));

        // This setter takes the value itself, so nothing is stored.
        Run("Cookie.Define('lost', nil, function(key, value) taken = key .. value end) Cookie.Set('lost', 1)");
        Assert.Equal("lost1", Run<string>("return taken"));
        Assert.True(Run<bool>("return Cookie.Get('lost') == nil"));

        // This getter halves the value that scripts read.
        Run("Cookie.Define('half', function(value) return value / 2 end, nil) Cookie.Set('half', 8)");
        Assert.Equal(8 / 2, Run<int>("return Cookie.Get 'half'"));

        // Both listeners are called for the value 6: one notes the value that it reads, and the other an exclamation mark. Only the second
        // one is called for the value 4.
        Run("""
            heard = ''
            local function noteValue() heard = heard .. Cookie.Get 'half' end
            Cookie.AddSetListener('half', noteValue)
            Cookie.AddSetListener('half', function() heard = heard .. '!' end)
            Cookie.Set('half', 6)
            Cookie.RemoveSetListner('half', noteValue)
            Cookie.Set('half', 4)
            """);
        Assert.Equal("3!!", Run<string>("return heard"));
    }

    [Theory]
    [InlineData("Cookie.Define('twice', nil, nil) Cookie.Define('twice', nil, nil)", "Duplicated getter of : twice")]
    [InlineData("local f = function() end Cookie.AddSetListener('a', f) Cookie.AddSetListener('a', f)", "Duplicated set listner")]
    [InlineData("Cookie.AddSetListener('b', nil)", "CookieSetListener cannot be null!")]
    [InlineData("Cookie.RemoveSetListner('c', function() end)", "Not exist listener")]
    public void Wrong_arguments_raise_an_error_in_the_script(string script, string message) =>
        Assert.Contains(message, Assert.Throws<LuaException>(() => Run(script)).Message);

    [Fact]
    public void Values_survive_a_restart_of_the_scripts_but_functions_do_not()
    {
        const string define = "Cookie.Define('kept', function(value) return value + 1 end, nil)";
        Run(define + " Cookie.Set('kept', 1) Cookie.Set('table', {}) Cookie.AddSetListener('kept', function() end)");
        admin.luaMgr.Close();
        admin.luaMgr.Open();
        // The getter, which adds 1, has gone with the old scripts. So has the table.
        Assert.Equal(1, Run<int>("return Cookie.Get 'kept'"));
        Assert.True(Run<bool>("return Cookie.Get('table') == nil"));

        // The new scripts can define a getter for the same key again. Set() does not call the listener of the old scripts any more.
        Run(define + " Cookie.Set('kept', 5)");
        Assert.Equal(5 + 1, Run<int>("return Cookie.Get 'kept'"));
    }
}
