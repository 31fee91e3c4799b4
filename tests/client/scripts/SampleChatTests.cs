using System.Text.Json;

namespace Trelm.Tests;

public sealed class SampleChatTests : ScriptedTest
{
    public SampleChatTests()
    {
        admin.luaMgr.luaState!.Loader.SearchPaths.Add($"{SampleContentTests.Sample}/scripts/?");
        Run("""
            package.loaded['Logic.UI.Panels'] = {}
            package.loaded['Logic.Session'] = { Listen = function() end, Changed = function() end }
            Chat = require 'Logic.Chat'
            """);
    }

    [Theory]
    [InlineData("a\nb\r\tc\u0085d\u2028e\u2029f", "a b  c d e f", "a b  c d e f")]
    [InlineData("\\n a=[b]", "\\n a=[b]", "＼n a＝［b]")]
    [InlineData("\u202Ea\u2067b\u2069\u202C é 中", "ab é 中", "ab é 中")]
    public void What_others_write_stays_on_its_line(string written, string text, string markup)
    {
        Hear(written, written);
        Assert.Equal([text, text, markup], Heard());
    }

    [Fact]
    public void What_others_write_ends_where_our_own_field_does()
    {
        Hear(new('中', 4000), new('é', 4000));
        Assert.Equal([new('中', 300), new('é', 300), new('é', 300)], Heard());
    }

    [Fact]
    public void What_is_said_while_the_latest_messages_are_on_their_way_stays()
    {
        Hear("Ben", "new");
        Run("""Chat.OnCallBack(11, '[{ "id": 0, "name": "Ann", "text": "old" }]')""");
        Assert.Equal("new old", Run<string>("return Chat.said[1].text .. ' ' .. Chat.said[2].text"));
    }

    void Hear(string name, string text) => Run($"Chat.OnCallBack(1, [==[{JsonSerializer.Serialize(new { id = 1, name, text, isMarkup = false })}]==])");

    string[] Heard() => Run<string[]>("local said = Chat.said[1] return { said.name, said.text, said.markup }");
}
