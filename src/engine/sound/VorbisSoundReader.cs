using NVorbis;

namespace Trelm.Engine;

/// <summary>Decodes an OGG Vorbis file piece by piece.</summary>
sealed class VorbisSoundReader(string name, byte[] file) : SoundReader
{
    VorbisReader reader = new(new MemoryStream(file));

    /// <summary>The samples that were decoded last, from -1 to 1.</summary>
    readonly float[] piece = new float[4096];

    public int Channels => reader.Channels;

    /// <summary>Samples per second and channel.</summary>
    public int Rate => reader.SampleRate;

    /// <summary>Number of samples per channel.</summary>
    public int SampleCount => (int)reader.TotalSamples;

    /// <summary>Decodes the next samples. A damaged file ends where the damage begins.</summary>
    public override int Read(Span<short> target)
    {
        var count = 0;
        try
        {
            while (count < target.Length)
            {
                // Read the same number of samples for every channel.
                var length = Math.Min(piece.Length, target.Length - count) / Channels * Channels;
                var read = reader.ReadSamples(piece.AsSpan(0, length));
                if (read == 0) break;
                for (var i = 0; i < read; i++) target[count++] = (short)Math.Clamp(piece[i] * 32767f, short.MinValue, short.MaxValue);
            }
        }
        catch (Exception exception) { Log.Error($"The sound '{name}' is damaged: {exception.Message}"); }
        return count;
    }

    /// <summary>Goes back to the beginning with a new reader, because for some files seeking in the old reader never returns.</summary>
    public override void Rewind()
    {
        reader.Dispose();
        reader = new(new MemoryStream(file));
    }

    public override void Dispose() => reader.Dispose();
}
