using Trelm.Map;

namespace Trelm.Tests;

/// <summary>
/// Tests the nodes of a map and their components, mostly by the bytes that are saved. These bytes are given as hexadecimal text.
/// </summary>
public sealed class MapNodeTests : RunTest
{
    /// <summary>The newest version of the format.</summary>
    const int Newest = 6;

    /// <summary>Basic data of an ocean node without decorations.</summary>
    const int Ocean = 0x0800;

    [Theory]
    [InlineData(Newest, "00 00", 0, 0)]
    [InlineData(Newest, "20 08 07 40 09 00", Ocean | 2 << 4, 2)]
    [InlineData(3, "00 08 02 01 07 00 00 02", Ocean, 0)]            // After the basic data comes a component, which is ignored.
    [InlineData(1, "00 08 FF FF 01 00 00 00 00 00", Ocean, 0)]      // Here an unused number (FF FF) comes before the component.
    public void Node_of_every_version_is_read_to_its_end(int version, string bytes, int basicData, int decorationCount)
    {
        // A node begins with two bytes of basic data, the lower byte first, so "00 08" is an ocean node. Bits 4 to 6 are the number of
        // decorations, which follow with two bytes each. Up to version 3, a component follows instead: its type, a count, and its entries.
        // The component of version 3 is "02 01 07 00 00 02": type 2, with one entry of four bytes. That of version 1 has the type 1 (two
        // bytes) and no entries (a count of four bytes).
        using var reader = CreateReader(bytes);
        var node = new MapNode();
        node.Load(reader, version, manager: null);
        Assert.Equal(basicData, node.basicData);
        Assert.Equal(decorationCount, node.foregroundCount);
        Assert.Equal(reader.BaseStream.Length, reader.BaseStream.Position);
        if (version == Newest) Assert.Equal(bytes, SavedBytes(writer => node.Save(writer, version, manager: null)));
    }

    [Fact]
    public void Node_keeps_only_the_first_four_decorations()
    {
        // The first two bytes are the basic data. Their first digit is the number of decorations, 6. Then the decorations with the ids 1 to
        // 6 follow.
        using var reader = CreateReader("60 00 01 00 02 00 03 00 04 00 05 00 06 00");
        var node = new MapNode();
        node.Load(reader, Newest, manager: null);

        // The node keeps the decorations 1 to 4, but its basic data still state six. So six have to be written when the node is saved.
        // Otherwise, the next node would be read from the wrong position. The node fills the last two places
        // with its first decoration, because any decoration will do there.
        Assert.Equal("60 00 01 00 02 00 03 00 04 00 01 00 01 00", SavedBytes(writer => node.Save(writer, Newest, manager: null)));

        // Ids and angles are cut to their number of bits, so only 8 and 1 are left of these values.
        const int IdCount = 1 << ForegroundData.ID_SIZE, AngleCount = 1 << ForegroundData.ANGLE_SIZE;
        node.SetForegroundIdAngle(idx: 1, fId: IdCount + 8, fAngle: AngleCount + 1);
        node.GetForegroundIdAngle(idx: 1, out var id, out var angle);
        Assert.Equal((8, 1), (id, angle));

        // A fifth decoration cannot be set, and does not replace the first one, which has the id 1.
        node.SetForegroundIdAngle(idx: ForegroundData.Capacity, fId: 5, fAngle: 5);
        Assert.Equal(1, node.foregroundData.d0);
    }

    [Fact]
    public void Invalid_node_has_all_flags_set_but_is_not_land()
    {
        var node = MapNode.Invalid;
        Assert.True(node is { isValid: false, isOcean: true, isObstructed: true, isForegroundLarge: true, isForest: true });
        Assert.True(node is { isLand: false, isReachable: false });
        Assert.True(node.IsForegroundLoad(new()));      // An invalid node has no templates to wait for.

        // All flags are cleared when the node becomes valid.
        node.isValid = true;
        Assert.True(node is { basicData: 0, isReachable: true });
    }

    [Fact]
    public void Coast_counts_as_land_only_in_the_map_editor()
    {
        Assert.True(new MapNodeEditor { isCoastline = true }.isLand);
        Assert.False(new MapNode { isCoastline = true }.isLand);
        Assert.True(new MapNode { isCoastline = true }.isReachable);
        Assert.False(new MapNode { isOcean = true }.isReachable);
    }

    [Fact]
    public void Components_are_saved_in_the_requested_version_and_copied_deeply()
    {
        // The same decoration is added only once.
        var node = new MapNodeEditor();
        node.AddForeground(fid: 7, angle: 2, allowDuplicated: false);
        node.AddForeground(fid: 7, angle: 3, allowDuplicated: false);
        node.AddForeground(fid: 9, angle: 0, allowDuplicated: false);

        // The saved bytes are the type of the component (2), the number of decorations, and four bytes for each id and each angle.
        var decorations = node.GetNodeComponent<ForegroundComponent>(create: false)!;
        Assert.Equal(
            "02 02 07 00 00 00 02 00 00 00 09 00 00 00 00 00 00 00", SavedBytes(writer => decorations.Save(writer, Newest)));

        // Up to version 5, an id and its angle share four bytes. The angle is in the last one.
        var oldFormat = CreateReader("02 02 07 00 00 02 09 00 00 00");
        var oldDecorations = (ForegroundComponent)MapNodeComponent.LoadAndCreateComponent(oldFormat, version: 5)!;
        Assert.Equal(node.GetForegrounds(), oldDecorations.foregrounds);

        // The same tag is added only once, too. The saved bytes are the type of the component (1), the number of tags, the id of the tag,
        // the number of its properties, and the texts "a" and "b" with their lengths.
        var tag = new TagInstance(3) { properties = { ["a"] = "b" } };
        node.AddTag(tag);
        node.AddTag(3);
        var tags = node.GetNodeComponent<TagComponent>(create: false)!;
        Assert.Equal("01 01 03 00 00 00 01 00 00 00 01 61 01 62", SavedBytes(writer => tags.Save(writer, Newest)));

        // In version 1, the number of tags takes four bytes. They follow the type of the component, which is also 1.
        Assert.StartsWith("01 01 00 00 00", SavedBytes(writer => tags.Save(writer, version: 1)));

        // Changes to the original do not affect the copy. ToCSV() returns the values of the listed properties. The tag has no property "x",
        // so nothing follows the comma.
        var copy = new MapNodeEditor(node);
        node.ClearForeground();
        tag.properties["a"] = "c";
        Assert.Equal(2, copy.GetForegrounds()!.Count);
        Assert.Equal("b,", copy.GetTags()![0].ToCSV(new() { propertyNames = ["a", "x"] }));
    }

    [Fact]
    public void Saved_river_keeps_its_corners_and_properties()
    {
        // The river flows along the edges of nodes, from corner 5 to corner 6.
        var river = new MapEdgeChainProxy([5, 6])
        {
            hasDir = true,
            startDrawType = MapEdgeChainProxy.PointDrawType.Origin,
            endDrawType = MapEdgeChainProxy.PointDrawType.Ocean,
        };
        var loadedRiver = new MapEdgeChainProxy();
        loadedRiver.Load(CreateReader(SavedBytes(writer => river.Save(writer, Newest))), Newest);
        Assert.Equal([5, 6], loadedRiver.data!);
        Assert.True(loadedRiver.hasDir);
        Assert.False(loadedRiver.isClosed);
        Assert.Equal((river.startDrawType, river.endDrawType), (loadedRiver.startDrawType, loadedRiver.endDrawType));
    }

    [Fact]
    public void Saving_fails_when_a_list_is_too_long_for_its_count()
    {
        // The number of decorations is saved in one byte.
        const int TooMany = byte.MaxValue + 1;
        var node = new MapNodeEditor();
        for (var i = 0; i < TooMany; i++) node.AddForeground(fid: i, angle: 0, allowDuplicated: false);
        var decorations = node.GetNodeComponent<ForegroundComponent>(create: false)!;
        var exception = Assert.Throws<InvalidDataException>(() => SavedBytes(writer => decorations.Save(writer, Newest)));
        Assert.Contains($"{TooMany}", exception.Message);
    }

    [Fact]
    public void Property_that_occurs_twice_keeps_its_first_value()
    {
        // These are the id 5, the number of properties, and the properties a = b and a = c.
        var tag = new TagInstance(0);
        tag.Load(CreateReader("05 00 00 00 02 00 00 00 01 61 01 62 01 61 01 63"), Newest);
        Assert.Equal(5, tag.tagID);
        Assert.Equal("b", tag.properties["a"]);
        Assert.Contains("Type property a duplicated!!!!", Assert.Single(Errors));
    }

    [Fact]
    public void Container_replaces_derived_types_but_removes_only_the_exact_type()
    {
        var container = new Container();
        TagComponent first = new(), second = new();
        container.Add(first);
        container.Add<MapNodeComponent>(second);        // A TagComponent is a MapNodeComponent, so this replaces the first one.
        Assert.Same(second, container.Get<MapNodeComponent>(create: false));

        // Append() replaces nothing, so there are two components with tags now. Only the first one of each type is kept.
        container.Append(first);
        container.Append(new ForegroundComponent());
        container.RemoveDuplicated();
        Assert.Equal(2, container.Count);

        // Both components are still without contents, so they do not count as valid.
        Assert.Equal(0, container.validCount);

        // Both types derive from MapNodeComponent, but no component has exactly this type.
        container.Remove<MapNodeComponent>();
        Assert.Equal(2, container.Count);
        container.Remove<TagComponent>();
        Assert.Equal(1, container.Count);
    }

    /// <summary>Creates a reader for bytes that are given as hexadecimal text.</summary>
    static BinaryReader CreateReader(string bytes) => new(new MemoryStream(Convert.FromHexString(bytes.Replace(" ", ""))));

    /// <summary>Returns the bytes that an action writes, as hexadecimal text.</summary>
    static string SavedBytes(Action<BinaryWriter> save)
    {
        var stream = new MemoryStream();
        save(new(stream));
        return BitConverter.ToString(stream.ToArray()).Replace('-', ' ');
    }
}
