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
    public void Records_are_written_by_their_public_fields_in_order() => Assert.Equal(
        """{"name":"名","Size":18446744073709551615,"Place":{"X":-1,"Far":9007199254740993},"Tags":["a"],"Kind":7,"On":true,"Share":0.1}""",
        Json.Write(new Record { name = "名", Size = ulong.MaxValue, Place = new() { X = -1, Far = 9007199254740993 }, Tags = ["a"], Kind = Kind.Special, On = true, Share = 0.1f }));

    [Fact]
    public void Missing_and_null_values_keep_the_defaults_and_names_match_exactly()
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
    public void Anything_else_throws(string text) => Assert.Throws<JsonException>(() => Json.Read<Record>(text));
}
