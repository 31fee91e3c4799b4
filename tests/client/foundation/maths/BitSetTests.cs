using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class BitSetTests
{
    [Fact]
    public void Bits_and_bit_fields_are_read_and_written_in_numbers_of_every_size()
    {
        // Only the lowest five bits of an index count, so the index 33 stands for 1.
        Assert.Equal(1, BitSet.GetBit(0b10, index: 33));

        // Read eight bits from bit 12 on. Both numbers have only four bits there. The missing bits are 1 for the negative number, and 0 for
        // the number without a sign.
        Assert.Equal(0xFF, BitSet.GetBits((short)-1, bitmask: 0xFF, index: 12));
        Assert.Equal(0x0F, BitSet.GetBits((ushort)0xFFFF, bitmask: 0xFF, index: 12));

        var number = 0;
        Assert.Equal(0b101_0000, BitSet.SetBits(ref number, bitmask: 0b111, index: 4, v: 0b101));
        Assert.Equal(0b101_0000, number);
        // The lowest bit of the new value is 0, so this clears the bit.
        Assert.Equal(0b100_0000, BitSet.SetBit(ref number, index: 4, v: 0b10));

        // Clear the sign of a number in which all bits are set.
        short shortNumber = -1;
        Assert.Equal(0x7FFF, BitSet.SetBit(ref shortNumber, index: 15, v: 0));

        // Bits that do not fit into the number are lost.
        byte byteNumber = 0;
        Assert.Equal(0xF0, BitSet.SetBits(ref byteNumber, bitmask: 0xFF, index: 4, v: 0xFF));
    }
}
