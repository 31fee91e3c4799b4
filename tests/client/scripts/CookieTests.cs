namespace Trelm.Tests;

public sealed class CookieTests : ScriptedTest
{
    [Fact]
    public void Values_pass_their_getter_and_setter_and_listeners_hear_of_them()
    {
        Run("""
            Cookie.Set('plain', 5)
            Cookie.Define('half', function(value) return value / 2 end, nil)
            Cookie.Set('half', 8)
            Cookie.Define('lost', nil, function(key, value) taken = key .. value end)
            Cookie.Set('lost', 1)
            heard = ''
            first, second = function() heard = heard .. Cookie.Get 'half' end, function() heard = heard .. '!' end
            Cookie.AddSetListener('half', first)
            Cookie.AddSetListener('half', second)
            Cookie.Set('half', 6)
            Cookie.RemoveSetListner('half', first)
            Cookie.Set('half', 4)
            """);
        Assert.Equal("5 2 nil lost1 3!! 7", Run<string>("""
            return table.concat({ Cookie.Get 'plain', Cookie.Get 'half', tostring(Cookie.Get 'lost'), taken, heard, Cookie.Get('unset', function() return 7 end) }, ' ')
            """));
    }

    [Theory]
    [InlineData("Cookie.Define('twice', nil, nil) Cookie.Define('twice', nil, nil)", "Duplicated getter of : twice")]
    [InlineData("local f = function() end Cookie.AddSetListener('a', f) Cookie.AddSetListener('a', f)", "Duplicated set listner")]
    [InlineData("Cookie.AddSetListener('b', nil)", "CookieSetListener cannot be null!")]
    [InlineData("Cookie.RemoveSetListner('c', function() end)", "Not exist listener")]
    public void Mistakes_are_errors_of_the_script(string script, string message) =>
        Assert.Contains(message, Assert.Throws<LuaException>(() => Run(script)).Message);

    [Fact]
    public void After_a_restart_values_stay_and_functions_are_defined_anew()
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
