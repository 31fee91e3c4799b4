using System.Text.Json;

namespace Trelm.Tests;

public sealed class SampleJsonTests : ScriptedTest
{
    [Fact]
    public void What_players_write_comes_back_as_it_was()
    {
        const string said = "\\n 'so' \"so\"\té 中文 Привет 😀";
        admin.luaMgr.luaState!.Loader.SearchPaths.Add($"{SampleContentTests.Sample}/scripts/?");
        Run("Json = require 'Utils.Json'");
        // every letter beyond ASCII comes as numbers here
        Assert.Equal(said, Run<string>($"return Json.Decode([==[{JsonSerializer.Serialize(new { said })}]==]).said"));
        var written = Run<string>($"return Json.Encode {{ said = [==[{said}]==] }}");
        Assert.Equal(said, JsonDocument.Parse(written).RootElement.GetProperty("said").GetString());
    }
}
