using System.Text.Json;

namespace Trelm.Tests;

/// <summary>The chat script of the sample.</summary>
public sealed class SampleChatTests : ScriptedTest
{
    /// <summary>Loads the chat script, with empty tables instead of the panels and of the connection to the server.</summary>
    public SampleChatTests()
    {
        admin.luaMgr.luaState!.Loader.SearchPaths.Add($"{SampleContentTests.Sample}/scripts/?");
        Run("""
            package.loaded['Logic.UI.Panels'] = {}
            package.loaded['Logic.Session'] = { Listen = function() end, Changed = function() end }
            Chat = require 'Logic.Chat'
            """);
    }

    /// <summary>
    /// Line breaks of all kinds become spaces. In the markup, characters with a special meaning are replaced by their full-width forms.
    /// Marks that reverse the reading direction are removed.
    /// </summary>
    [Theory]
    [InlineData("a\nb\r\tc\u0085d\u2028e\u2029f", "a b  c d e f", "a b  c d e f")]
    [InlineData("\\n a=[b]", "\\n a=[b]", "＼n a＝［b]")]
    [InlineData("\u202Ea\u2067b\u2069\u202C é 中", "ab é 中", "ab é 中")]
    public void Line_breaks_and_markup_in_messages_have_no_effect(string written, string text, string markup)
    {
        Receive(written, written);
        Assert.Equal([text, text, markup], FirstMessage());
    }

    [Fact]
    public void Long_messages_are_cut_to_the_length_of_the_input_field()
    {
        const int MostLetters = 300;
        Receive(name: new('中', 4000), text: new('é', 4000));
        Assert.Equal([new('中', MostLetters), new('é', MostLetters), new('é', MostLetters)], FirstMessage());
    }

    [Fact]
    public void Message_that_arrives_before_the_message_list_is_kept()
    {
        Receive("Ben", "new");
        // The event 11 is the list of older messages. The table Chat.said begins with the latest message.
        Run("""Chat.OnCallBack(11, '[{ "id": 0, "name": "Ann", "text": "old" }]')""");
        Assert.Equal("new old", Run<string>("return Chat.said[1].text .. ' ' .. Chat.said[2].text"));
    }

    /// <summary>Passes a message from another player to the chat script.</summary>
    void Receive(string name, string text)
    {
        var message = JsonSerializer.Serialize(new { id = 1, name, text, isMarkup = false });
        Run($"Chat.OnCallBack(1, [==[{message}]==])");
    }

    /// <summary>The first message in the chat: its sender, its text, and the text as markup for a label.</summary>
    string[] FirstMessage() => Run<string[]>("local said = Chat.said[1] return { said.name, said.text, said.markup }");
}
