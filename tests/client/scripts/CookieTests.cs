namespace Trelm.Tests;

/// <summary>The values that the client stores for scripts.</summary>
public sealed class CookieTests : ScriptedTest
{
    [Fact]
    public void Custom_getters_and_setters_are_used_and_listeners_are_called()
    {
        Run("""
            Cookie.Set('plain', 5)
            -- A getter changes the value that scripts read.
            Cookie.Define('half', function(value) return value / 2 end, nil)
            Cookie.Set('half', 8)
            -- This setter takes the value itself, so nothing is stored.
            Cookie.Define('lost', nil, function(key, value) taken = key .. value end)
            Cookie.Set('lost', 1)
            -- Both listeners hear of the value 6, and only the second one of the value 4.
            heard = ''
            first, second = function() heard = heard .. Cookie.Get 'half' end, function() heard = heard .. '!' end
            Cookie.AddSetListener('half', first)
            Cookie.AddSetListener('half', second)
            Cookie.Set('half', 6)
            Cookie.RemoveSetListner('half', first)
            Cookie.Set('half', 4)
            """);
        Assert.Equal("5 2 nil lost1 3!! 7", Run<string>("""
            local unset = Cookie.Get('unset', function() return 7 end)
            return table.concat({ Cookie.Get 'plain', Cookie.Get 'half', tostring(Cookie.Get 'lost'), taken, heard, unset }, ' ')
            """));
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
        Assert.Equal(1, Run<int>("return Cookie.Get 'kept'"));
        Run(define + " Cookie.Set('kept', 5)");
        Assert.Equal("6 nil", Run<string>("return Cookie.Get 'kept' .. ' ' .. tostring(Cookie.Get 'table')"));
    }
}
