using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class BitSetTests
{
    [Fact]
    public void Bits_and_bit_fields_are_read_and_written_in_numbers_of_every_size()
    {
        Assert.Equal(1, BitSet.GetBit(2, 33));
        Assert.Equal(0xFF, BitSet.GetBits((short)-1, 0xFF, 12));        // Bits above the 15th are copies of the sign.
        Assert.Equal(0x0F, BitSet.GetBits((ushort)0xFFFF, 0xFF, 12));

        var number = 0;
        Assert.Equal(5 << 4, BitSet.SetBits(ref number, bitmask: 7, index: 4, v: 5));
        Assert.Equal(5 << 4, number);
        // The lowest bit of 2 is 0, so this clears the bit.
        Assert.Equal(4 << 4, BitSet.SetBit(ref number, index: 4, v: 2));

        short shortNumber = -1;
        Assert.Equal(0x7FFF, BitSet.SetBit(ref shortNumber, 15, 0));
        byte byteNumber = 0;
        Assert.Equal(0xF0, BitSet.SetBits(ref byteNumber, 0xFF, 4, 0xFF));   // Bits that do not fit are lost.
    }
}
