using System.Collections;
using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class MiscUtilTests : RunTest
{
    [Fact]
    public void Colours_are_converted_from_and_to_hexadecimal_text()
    {
        Assert.Equal(new Color(1, 0, 0), MiscUtil.HexToColor("FF0000", hasAlpha: false));
        Assert.Equal(new Color(1, 0, 0, 128 / 255f), MiscUtil.HexToColor("ff000080", hasAlpha: true));
        // Values outside the range from 0 to 1 are limited to it. The value 0.5 becomes 127 (7F), because fractions are cut off.
        Assert.Equal("FF7F00FF", MiscUtil.ColorToHexString(new(7, 0.5f, -1, 1)));
        Assert.Equal("01020304", MiscUtil.ColorToHexString(MiscUtil.HexToColor("01020304", hasAlpha: true)));
        // Other characters and too many digits cause an exception.
        Assert.Throws<FormatException>(() => MiscUtil.HexToColor("#FF0000", hasAlpha: false));
        Assert.Throws<OverflowException>(() => MiscUtil.HexToColor("1FFFFFFFF", hasAlpha: true));
    }

    [Fact]
    public void Hashes_are_lower_case_and_null_for_a_missing_file()
    {
        Assert.Equal("d41d8cd98f00b204e9800998ecf8427e", MiscUtil.GetMD5([]));      // The MD5 hash of empty data.
        Assert.Null(MiscUtil.GetMD5("no such file"));
    }

    [Fact]
    public void The_integers_of_a_bit_array_are_its_own_storage_and_not_a_copy()
    {
        // Each integer holds 32 bits, so bit 33 of the array is bit 1 of the second integer.
        BitArray bits = new(70) { [0] = true, [33] = true };
        var integers = MiscUtil.GetBitArrayData(bits);
        Assert.Equal([1 << 0, 1 << 1, 0], integers);
        integers[2] = 1 << 5;
        Assert.True(bits[2 * 32 + 5]);
    }

    [Fact]
    public void Scene_objects_are_found_or_created_and_receive_missing_components()
    {
        var root = MiscUtil.FindOrCreatGameObject(null, "Root");
        root.Transform.Position = new(5, 0, 0);
        var panel = MiscUtil.FindOrCreatGameObject(root, "Panel");
        Assert.Equal(root.Transform.Position, panel.Transform.Position);

        // Find the panel by its path, and then by its name below its parent.
        Assert.Same(panel, MiscUtil.FindOrCreatGameObject(null, "Root/Panel", typeof(Marker)));
        Assert.Same(panel, MiscUtil.FindOrCreatGameObject(root, "Panel", typeof(Marker)));
        // The panel has its Transform and one Marker, although the Marker was requested twice.
        Assert.Equal(2, panel.Components.Length);

        // The depth is the number of ancestors that the text names. With -1, it names all of them.
        var button = MiscUtil.FindOrCreatGameObject(panel, "Button");
        Assert.Equal(["Button", "Panel->Button", "Root->Panel->Button"],
            new[] { 0, 1, -1 }.Select(depth => MiscUtil.GetRouteString(button, depth)));
    }

    sealed class Marker : Component;
}
