using Trelm.Map;

namespace Trelm.Tests;

public sealed class MapNodeTests : RunTest
{
    [Theory]
    [InlineData(6, "00 00", 0, 0)]
    [InlineData(6, "20 08 07 40 09 00", 0x0820, 2)]
    [InlineData(3, "00 08 02 01 07 00 00 02", 0x0800, 0)]                   // a component that is dropped
    [InlineData(1, "00 08 FF FF 01 00 00 00 00 00", 0x0800, 0)]             // a number, and a component with a longer type
    public void Records_of_all_versions_are_read_to_their_end(int version, string bytes, int word, int decorations)
    {
        using var reader = Reader(bytes);
        var node = new MapNode();
        node.Load(reader, version, null);
        Assert.Equal((word, decorations, reader.BaseStream.Length), (node.basicData, node.foregroundCount, reader.BaseStream.Position));
        if (version == 6) Assert.Equal(bytes, Written(writer => node.Save(writer, version, null)));
    }

    [Fact]
    public void Four_decorations_are_kept_of_seven()
    {
        using var reader = Reader("60 00 01 00 02 00 03 00 04 00 05 00 06 00");
        var node = new MapNode();
        node.Load(reader, 6, null);
        Assert.Equal("60 00 01 00 02 00 03 00 04 00 01 00 01 00", Written(writer => node.Save(writer, 6, null)));
        node.SetForegroundIdAngle(1, 8200, 9);
        node.SetForegroundIdAngle(4, 5, 5);
        node.GetForegroundIdAngle(1, out var id, out var angle);
        Assert.Equal((8, 1, 1), (id, angle, node.foregroundData.d0));
    }

    [Fact]
    public void An_invalid_node_says_yes_to_everything_but_land()
    {
        var node = MapNode.Invalid;
        Assert.True(node is { isValid: false, isOcean: true, isObstructed: true, isForegroundLarge: true, isForest: true, isLand: false, isReachable: false });
        Assert.True(node.IsForegroundLoad(new()));
        node.isValid = true;
        Assert.True(node is { basicData: 0, isReachable: true });
    }

    [Fact]
    public void The_coast_is_land_for_the_tools_only()
    {
        Assert.True(new MapNodeEditor { isCoastline = true }.isLand);
        Assert.False(new MapNode { isCoastline = true }.isLand);
        Assert.Equal((true, false), (new MapNode { isCoastline = true }.isReachable, new MapNode { isOcean = true }.isReachable));
    }

    [Fact]
    public void Components_are_written_by_their_version_and_copied_deeply()
    {
        var node = new MapNodeEditor();
        node.AddForeground(7, 2, allowDuplicated: false);
        node.AddForeground(7, 3, allowDuplicated: false);
        node.AddForeground(9, 0, allowDuplicated: false);
        var decorations = node.GetNodeComponent<ForegroundComponent>(create: false)!;
        Assert.Equal("02 02 07 00 00 00 02 00 00 00 09 00 00 00 00 00 00 00", Written(writer => decorations.Save(writer, 6)));
        Assert.Equal(node.GetForegrounds(), ((ForegroundComponent)MapNodeComponent.LoadAndCreateComponent(Reader("02 02 07 00 00 02 09 00 00 00"), 5)!).foregrounds);

        var tag = new TagInstance(3) { properties = { ["a"] = "b" } };
        node.AddTag(tag);
        node.AddTag(3);
        var tags = node.GetNodeComponent<TagComponent>(create: false)!;
        Assert.Equal("01 01 03 00 00 00 01 00 00 00 01 61 01 62", Written(writer => tags.Save(writer, 6)));
        Assert.StartsWith("01 01 00 00 00", Written(writer => tags.Save(writer, 1)));

        var copy = new MapNodeEditor(node);
        node.ClearForeground();
        tag.properties["a"] = "c";
        Assert.Equal(2, copy.GetForegrounds()!.Count);
        Assert.Equal("b,", copy.GetTags()![0].ToCSV(new() { propertyNames = ["a", "x"] }));
    }

    [Fact]
    public void A_river_keeps_its_corners_and_its_ends()
    {
        MapEdgeChainProxy river = new([5, 6]) { hasDir = true, startDrawType = MapEdgeChainProxy.PointDrawType.Origin, endDrawType = MapEdgeChainProxy.PointDrawType.Ocean }, read = new();
        read.Load(Reader(Written(writer => river.Save(writer, 6))), 6);
        Assert.Equal([5, 6], read.data!);
        Assert.Equal((true, false, river.startDrawType, river.endDrawType), (read.hasDir, read.isClosed, read.startDrawType, read.endDrawType));
    }

    [Fact]
    public void Lists_that_a_record_has_no_room_for_are_refused()
    {
        var node = new MapNodeEditor();
        for (var i = 0; i < 256; i++) node.AddForeground(i, 0, allowDuplicated: false);
        var decorations = node.GetNodeComponent<ForegroundComponent>(create: false)!;
        Assert.Contains("256", Assert.Throws<InvalidDataException>(() => Written(writer => decorations.Save(writer, 6))).Message);
    }

    [Fact]
    public void A_property_that_occurs_twice_keeps_its_first_value()
    {
        var tag = new TagInstance(0);
        tag.Load(Reader("05 00 00 00 02 00 00 00 01 61 01 62 01 61 01 63"), 6);
        Assert.Equal(("b", 5), (tag.properties["a"], tag.tagID));
        Assert.Contains("Type property a duplicated!!!!", Assert.Single(Errors));
    }

    [Fact]
    public void A_container_replaces_by_kind_and_removes_by_exact_kind()
    {
        var container = new Container();
        TagComponent first = new(), second = new();
        container.Add(first);
        container.Add<MapNodeComponent>(second);
        Assert.Same(second, container.Get<MapNodeComponent>(create: false));
        container.Append(first);
        container.Append(new ForegroundComponent());
        container.RemoveDuplicated();
        Assert.Equal((2, 0), (container.Count, container.validCount));
        container.Remove<MapNodeComponent>();
        Assert.Equal(2, container.Count);
        container.Remove<TagComponent>();
        Assert.Equal(1, container.Count);
    }

    static BinaryReader Reader(string bytes) => new(new MemoryStream(Convert.FromHexString(bytes.Replace(" ", ""))));

    static string Written(Action<BinaryWriter> write)
    {
        MemoryStream stream = new();
        write(new(stream));
        return BitConverter.ToString(stream.ToArray()).Replace('-', ' ');
    }
}
