using System.Buffers.Binary;

namespace Trelm.Engine;

/// <summary>Reads uncompressed WAV files of 8 or 16 bits.</summary>
static class WaveFile
{
    /// <summary>The codings that can be read. Files with the coding Extensible are usually uncompressed, too.</summary>
    const int Uncompressed = 1, Extensible = 0xFFFE;

    /// <summary>
    /// Returns the samples of a file, the number of channels, and the samples per second and channel. Throws an exception with an
    /// explanation when the file cannot be read.
    /// </summary>
    public static (short[] Samples, int Channels, int Rate) Read(ReadOnlySpan<byte> file)
    {
        var isWave = file.Length >= 12 && file.StartsWith("RIFF"u8) && file[8..].StartsWith("WAVE"u8);
        if (!isWave) throw new InvalidDataException("it is not a WAV file");

        // After 12 bytes, the file consists of parts. Each has a name of four letters, its length in four bytes, and its content.
        ReadOnlySpan<byte> format = [];
        for (var rest = file[12..]; rest.Length >= 8;)
        {
            var length = BinaryPrimitives.ReadInt32LittleEndian(rest[4..]);
            // A recorder that was interrupted leaves no length or a wrong one. In this case, use everything up to the end of the file.
            var isLengthWrong = length < 0 || length > rest.Length - 8;
            var part = isLengthWrong ? rest[8..] : rest.Slice(8, length);
            if (rest.StartsWith("fmt "u8)) format = part;
            else if (rest.StartsWith("data"u8)) return Decode(format, part);
            // Every part begins at an even position, so there is a padding byte after an odd length.
            var padding = part.Length & 1;
            rest = rest[Math.Min(rest.Length, 8 + part.Length + padding)..];
        }
        throw new InvalidDataException("it contains no samples");
    }

    /// <summary>Converts the samples of a file to 16 bits.</summary>
    /// <param name="format">The part of the file that describes how the samples are stored.</param>
    /// <param name="data">The part of the file that contains the samples.</param>
    static (short[] Samples, int Channels, int Rate) Decode(ReadOnlySpan<byte> format, ReadOnlySpan<byte> data)
    {
        if (format.Length < 16) throw new InvalidDataException("the description of its format is missing");
        var coding = BinaryPrimitives.ReadUInt16LittleEndian(format);
        var channels = BinaryPrimitives.ReadUInt16LittleEndian(format[2..]);
        var rate = BinaryPrimitives.ReadInt32LittleEndian(format[4..]);
        var bits = BinaryPrimitives.ReadUInt16LittleEndian(format[14..]);
        if (coding is not (Uncompressed or Extensible) || bits is not (8 or 16))
            throw new InvalidDataException($"its samples have {bits} bits in coding {coding}: save it with 16 bits, uncompressed");
        var samples = new short[data.Length * 8 / bits];
        for (var i = 0; i < samples.Length; i++)
        {
            // Samples of 8 bits are unsigned, with silence at 128.
            samples[i] = bits == 16 ? BinaryPrimitives.ReadInt16LittleEndian(data[(i * 2)..]) : (short)(data[i] - 128 << 8);
        }
        return (samples, channels, rate);
    }
}
