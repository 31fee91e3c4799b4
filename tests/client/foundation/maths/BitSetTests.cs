using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class BitSetTests
{
    [Fact]
    public void Fields_are_read_and_written_in_every_width()
    {
        Assert.Equal(1, BitSet.GetBit(2, 33));
        Assert.Equal(0xFF, BitSet.GetBits((short)-1, 0xFF, 12));        // copies of the sign
        Assert.Equal(0x0F, BitSet.GetBits((ushort)0xFFFF, 0xFF, 12));

        var word = 0;
        Assert.Equal(80, BitSet.SetBits(ref word, 7, 4, 5));
        Assert.Equal(80, word);
        Assert.Equal(64, BitSet.SetBit(ref word, 4, 2));

        short half = -1;
        Assert.Equal(0x7FFF, BitSet.SetBit(ref half, 15, 0));
        byte small = 0;
        Assert.Equal(0xF0, BitSet.SetBits(ref small, 0xFF, 4, 0xFF));   // cut off at the width
    }
}
