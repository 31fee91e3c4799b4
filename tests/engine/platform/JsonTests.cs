using System.Text.Json;

namespace Trelm.Engine.Tests;

public class JsonTests
{
    enum Kind { Plain, Special = 7 }

    struct Place
    {
        public int X;
        public long Far;
    }

    sealed class Record
    {
        public string name = "unnamed";
        public ulong Size;
        public Place Place;
        public List<string> Tags = ["default"];
        public Kind Kind;
        public bool On;
        public float Share;
        public int Computed => 5;
        internal int Hidden = 3;
    }

    [Fact]
    public void Public_fields_are_written_in_the_order_of_their_declaration()
    {
        // A double cannot hold the numbers in Size and Far exactly. Enums are written as numbers, and Special is 7.
        var record = new Record
        {
            name = "名",
            Size = ulong.MaxValue,
            Place = new() { X = -1, Far = 9007199254740993 },
            Tags = ["a"],
            Kind = Kind.Special,
            On = true,
            Share = 0.1f,
        };
        const string expected = """{"name":"名","Size":18446744073709551615,"Place":{"X":-1,"Far":9007199254740993},"Tags":"""
            + """["a"],"Kind":7,"On":true,"Share":0.1}""";
        Assert.Equal(expected, Json.Write(record));
    }

    [Fact]
    public void Missing_and_null_fields_keep_their_default_value()
    {
        var record = Json.Read<Record>("""{"Name":"wrong case","Tags":null,"Computed":9,"Unknown":{},"Place":{"Far":2}}""");
        Assert.Equal("unnamed", record.name);
        Assert.Equal(["default"], record.Tags);
        Assert.Equal(2, record.Place.Far);
    }

    [Theory]
    [InlineData("")]
    [InlineData("null")]
    [InlineData("<html>")]
    [InlineData("""{"Size":-1}""")]
    public void Invalid_text_throws(string text) => Assert.Throws<JsonException>(() => Json.Read<Record>(text));
}
