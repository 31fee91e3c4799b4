namespace Trelm.Map;

/// <summary>
/// Writes the number of entries in a list as 8 or 16 bits. Throws if the number is larger than that, because the file could not be read
/// again.
/// </summary>
public static class CountWriter
{
    extension(BinaryWriter bw)
    {
        public void WriteCount8(int count, string what) => bw.Write((byte)Checked(count, byte.MaxValue, what));
        public void WriteCount16(int count, string what) => bw.Write((ushort)Checked(count, ushort.MaxValue, what));
    }

    static int Checked(int count, int maximum, string what) =>
        count <= maximum ? count : throw new InvalidDataException($"The map can't be saved with {count} {what}. The maximum is {maximum}.");
}
