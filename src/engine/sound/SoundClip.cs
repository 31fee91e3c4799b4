namespace Trelm.Engine;

/// <summary>
/// A recorded sound. A short recording is decoded as a whole, at the latest when it is first played. A long recording is decoded piece by
/// piece while it plays.
/// </summary>
public sealed class SoundClip : EngineObject
{
    /// <summary>
    /// The greatest length in seconds of a sound that is decoded as a whole. Decoding this much at once causes no noticeable delay.
    /// </summary>
    const float LongestWhole = 4f;

    /// <summary>Opens the recording at its beginning.</summary>
    readonly Func<SoundReader> open;
    readonly Lazy<SoundBuffer> buffer;

    /// <summary>Creates a sound from its samples.</summary>
    /// <param name="samples">The samples. With two channels, left and right alternate.</param>
    /// <param name="rate">Samples per second and channel.</param>
    public SoundClip(short[] samples, int channels, int rate)
        : this(() => new MemorySoundReader(samples), channels, rate, samples.Length / channels) { }

    /// <summary>Creates a sound that is decoded when it is needed.</summary>
    /// <param name="open">Opens the recording at its beginning.</param>
    /// <param name="rate">Samples per second and channel.</param>
    /// <param name="sampleCount">Number of samples per channel.</param>
    internal SoundClip(Func<SoundReader> open, int channels, int rate, int sampleCount)
    {
        if (channels is not (1 or 2)) throw new ArgumentException($"A sound has one channel or two, not {channels}.");
        this.open = open;
        Channels = channels;
        Rate = rate;
        SampleCount = sampleCount;
        buffer = new(Decode);
    }

    public int Channels { get; }

    /// <summary>Samples per second and channel.</summary>
    public int Rate { get; }

    /// <summary>Number of samples per channel.</summary>
    public int SampleCount { get; }

    /// <summary>Length in seconds.</summary>
    public float Length => SampleCount / (float)Rate;

    /// <summary>True when the recording is decoded piece by piece while it plays.</summary>
    internal bool IsLong => Length > LongestWhole;

    /// <summary>The decoded sound in the memory of OpenAL. The first thread that needs it decodes it.</summary>
    internal SoundBuffer Buffer => buffer.Value;

    /// <summary>Returns a new reader at the beginning of the recording.</summary>
    internal SoundReader Open() => open();

    protected override void OnRelease()
    {
        Sound.StopAll(this);
        if (buffer.IsValueCreated) buffer.Value.Dispose();
    }

    /// <summary>Decodes the whole recording into the memory of OpenAL.</summary>
    SoundBuffer Decode()
    {
        var samples = new short[SampleCount * Channels];
        using var reader = open();
        var count = reader.Read(samples);
        var decoded = new SoundBuffer(Sound.Device);
        decoded.Fill(samples.AsSpan(0, count), this);
        return decoded;
    }
}
