using NVorbis;

namespace Trelm.Engine;

/// <summary>Reads OGG Vorbis and WAV files.</summary>
sealed class SoundImporter : IImporter
{
    public string Kind => "sound";
    public IReadOnlyList<string> Extensions => [".ogg", ".wav"];

    public Func<EngineObject?> Read(AssetFile file)
    {
        var (samples, channels, rate) = file.Bytes.AsSpan().StartsWith("OggS"u8) ? ReadVorbis(file.Bytes) : WaveFile.Read(file.Bytes);
        if (channels is not (1 or 2)) throw new InvalidDataException($"it has {channels} channels, not one or two");
        return () => new SoundClip(samples, channels, rate);
    }

    static (short[] Samples, int Channels, int Rate) ReadVorbis(byte[] bytes)
    {
        try
        {
            using var reader = new VorbisReader(new MemoryStream(bytes));
            var samples = new List<short>((int)Math.Clamp(reader.TotalSamples * reader.Channels, 0, 1 << 26));
            var piece = new float[4096 * reader.Channels];
            int read;
            while ((read = reader.ReadSamples(piece, 0, piece.Length)) > 0)
                foreach (var sample in piece.AsSpan(0, read)) samples.Add((short)Math.Clamp(sample * 32767f, short.MinValue, short.MaxValue));
            return ([.. samples], reader.Channels, reader.SampleRate);
        }
        catch (Exception exception) when (exception is not InvalidDataException) { throw new InvalidDataException($"it is no sound Vorbis file: {exception.Message}", exception); }
    }
}
