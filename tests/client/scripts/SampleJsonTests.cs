using System.Text.Json;

namespace Trelm.Tests;

/// <summary>The JSON module of the sample's scripts.</summary>
public sealed class SampleJsonTests : ScriptedTest
{
    [Fact]
    public void Text_survives_encoding_and_decoding()
    {
        const string said = "\\n 'so' \"so\"\té 中文 Привет 😀";
        admin.luaMgr.luaState!.Loader.SearchPaths.Add($"{SampleContentTests.Sample}/scripts/?");
        Run("Json = require 'Utils.Json'");
        // The serializer writes all characters outside of ASCII as numeric escapes.
        Assert.Equal(said, Run<string>($"return Json.Decode([==[{JsonSerializer.Serialize(new { said })}]==]).said"));
        var written = Run<string>($"return Json.Encode {{ said = [==[{said}]==] }}");
        Assert.Equal(said, JsonDocument.Parse(written).RootElement.GetProperty("said").GetString());
    }
}
