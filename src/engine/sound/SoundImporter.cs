namespace Trelm.Engine;

/// <summary>Reads OGG Vorbis and WAV files.</summary>
sealed class SoundImporter : IImporter
{
    public string Kind => "sound";
    public IReadOnlyList<string> Extensions => [".ogg", ".wav"];

    /// <summary>
    /// Checks the file, and returns the function that makes the sound on the main thread. WAV files are decoded now, Vorbis files when they
    /// are played.
    /// </summary>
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
            if (count <= 0) throw new InvalidDataException("it is incomplete");
            return () => new SoundClip(() => new VorbisSoundReader(file.Path, file.Bytes), channels, rate, count);
        }
        catch (Exception exception) when (exception is not InvalidDataException)
        {
            throw new InvalidDataException($"it is not a valid Vorbis file: {exception.Message}", exception);
        }
    }

    /// <summary>Throws an exception with an explanation when the engine cannot play a recording with this format.</summary>
    static void Check(int channels, int rate)
    {
        if (rate <= 0) throw new InvalidDataException("its sample rate is missing");
        if (channels is not (1 or 2)) throw new InvalidDataException($"it has {channels} channels instead of one or two");
    }
}
