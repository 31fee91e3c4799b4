namespace Trelm.Engine;

/// <summary>Reads OGG Vorbis and WAV files.</summary>
sealed class SoundImporter : IImporter
{
    public string Kind => "sound";
    public IReadOnlyList<string> Extensions => [".ogg", ".wav"];

    public Func<EngineObject?> Read(AssetFile file)
    {
        if (!file.Bytes.AsSpan().StartsWith("OggS"u8))
        {
            var (samples, channels, rate) = WaveFile.Read(file.Bytes);
            Check(channels, rate);
            return () => new SoundClip(samples, channels, rate);
        }
        try
        {
            using var reader = new VorbisSoundReader(file.Path, file.Bytes);
            var (channels, rate, count) = (reader.Channels, reader.Rate, reader.SampleCount);
            Check(channels, rate);
            if (count <= 0) throw new InvalidDataException("its end is missing");
            return () => new SoundClip(() => new VorbisSoundReader(file.Path, file.Bytes), channels, rate, count);
        }
        catch (Exception exception) when (exception is not InvalidDataException)
        {
            throw new InvalidDataException($"it is no sound Vorbis file: {exception.Message}", exception);
        }
    }

    static void Check(int channels, int rate)
    {
        if (rate <= 0) throw new InvalidDataException("it does not tell how fast it is played");
        if (channels is not (1 or 2)) throw new InvalidDataException($"it has {channels} channels, not one or two");
    }
}
